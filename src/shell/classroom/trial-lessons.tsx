/*
 * Shows the trial rooms as folding cards, each with a button that joins as a teacher. The dated
 * trials come from a list that starts with the device's kept copy and is replaced, on screen and
 * in storage, whenever a new one is read. A ticking clock then decides which cards remain and
 * which stand open. The free room needs neither list nor clock, and shares only the card.
 */
import { FlaskConical, type LucideIcon, MonitorPlay } from 'lucide-react';
import { useCallback, useState, type ReactNode } from 'react';
import { keepValue, storedValue } from '../../core/cache/query-cache';
import { dansFenetreCours } from '../../core/lessons/lesson-window';
import { formatDateHeure } from '../../l10n/dates';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { boutonPrincipal, boutonSecond, carreIcone, carte } from '../../ui/classes';
import { Repliable } from '../../ui/folding';
import { useMaintenant } from '../../ui/use-maintenant';
import { useRegulierement } from '../../ui/use-regularly';
import { chargerClassesTest, finEssai, ID_ESSAI_LIBRE, idCoursEssai, type ClasseTest } from './classroom-service';
import { BoutonRejoindre } from './join-button';

const PERIODE_ESSAIS = 60_000;
const CLE = 'essais';

/** The trial lessons that the office prepared for the teacher; one that can be joined stands open. */
export function CoursEssai() {
  const t = useTextesAppli();
  const langue = useLangueAppli();
  const maintenant = useMaintenant(20_000);
  const essais = useEssais();
  // The comparison is strict: a trial that ends exactly now is already gone. Its removal needs no
  // new read, as the next tick filters the same list again.
  return essais
    .filter((essai) => finEssai(essai) > maintenant)
    .map((essai) => {
      const ouvert = dansFenetreCours(essai.debut, essai.dureeMin, maintenant);
      // The open state is part of the key, so React mounts a new card when the joining window
      // opens or closes. With a steady key, state held inside the old card would outlive that
      // change.
      return (
        <CarteEssai
          key={`${essai.id} ${ouvert}`}
          icone={FlaskConical}
          titre={t.essai.titre}
          quand={formatDateHeure(essai.debut, langue)}
          texte={t.essai.texte}
          ouvert={ouvert}
        >
          <BoutonRejoindre
            coursId={idCoursEssai(essai.id)}
            professeur
            className={ouvert ? boutonPrincipal : boutonSecond}
          />
        </CarteEssai>
      );
    });
}

/** A room of one's own, to try microphone, camera and board at any time. */
export function EssaiLibre() {
  const t = useTextesAppli();
  return (
    <CarteEssai icone={MonitorPlay} titre={t.essaiLibre.titre} texte={t.essaiLibre.texte}>
      <BoutonRejoindre coursId={ID_ESSAI_LIBRE} professeur libelle={t.essaiLibre.bouton} className={boutonSecond} />
    </CarteEssai>
  );
}

/** What the device knows stands at once: a row that came later would push the tiles away under the finger. */
function useEssais(): ClasseTest[] {
  const [essais, setEssais] = useState(() => storedValue<ClasseTest[]>((cle) => cle === CLE) ?? []);
  const charger = useCallback(async () => {
    const liste = await chargerClassesTest();
    // No answer leaves both the shown list and the kept one as they were. An empty array is truthy
    // and goes on, so trials that were withdrawn do disappear.
    if (!liste) return;
    setEssais(liste);
    keepValue(CLE, liste);
  }, []);
  useRegulierement(charger, PERIODE_ESSAIS, 'focus');
  return essais;
}

interface CarteProps {
  icone: LucideIcon;
  titre: string;
  /**
   * Left out for the free room, which has no set time.
   */
  quand?: string;
  texte: string;
  ouvert?: boolean;
  children: ReactNode;
}

function CarteEssai({ icone: Icone, titre, quand, texte, ouvert, children }: CarteProps) {
  return (
    <section className={`${carte} @container`}>
      <Repliable
        signe={
          <span className={`${carreIcone} bg-turquoise-soft text-turquoise-ink`}>
            <Icone />
          </span>
        }
        titre={titre}
        sousTitre={quand}
        ouvert={ouvert}
      >
        <p className="mb-3 text-sm text-muted">{texte}</p>
        {children}
      </Repliable>
    </section>
  );
}
