import { FlaskConical, type LucideIcon, MonitorPlay } from 'lucide-react';
import { useCallback, useState, type ReactNode } from 'react';
import { formatDateHeure } from '../../l10n/dates';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { boutonSecond, carreIcone, carte } from '../../ui/classes';
import { useRegulierement } from '../../ui/use-regularly';
import { chargerClassesTest, finEssai, ID_ESSAI_LIBRE, idCoursEssai, type ClasseTest } from './classroom-service';
import { BoutonRejoindre } from './join-button';

const PERIODE_ESSAIS = 60_000;

/** The trial lessons that the office prepared for the teacher. */
export function CoursEssai() {
  const t = useTextesAppli();
  const langue = useLangueAppli();
  const essais = useEssais();
  return essais.map((essai) => (
    <CarteEssai key={essai.id} icone={FlaskConical} titre={t.essai.titre} texte={t.essai.texte}>
      <p className="font-semibold">{formatDateHeure(essai.debut, langue)}</p>
      <BoutonRejoindre coursId={idCoursEssai(essai.id)} professeur />
    </CarteEssai>
  ));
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

function useEssais(): ClasseTest[] {
  const [essais, setEssais] = useState<ClasseTest[]>([]);
  const charger = useCallback(async () => {
    const liste = await chargerClassesTest();
    setEssais(liste.filter((essai) => finEssai(essai) > Date.now()));
  }, []);
  useRegulierement(charger, PERIODE_ESSAIS, 'focus');
  return essais;
}

function CarteEssai(props: { icone: LucideIcon; titre: string; texte: string; children: ReactNode }) {
  const Icone = props.icone;
  return (
    <section className={`${carte} flex flex-col gap-3 p-4`}>
      <div className="flex gap-3">
        <span className={`${carreIcone} bg-turquoise-soft text-turquoise-ink`}>
          <Icone />
        </span>
        <div className="min-w-0">
          <h2 className="font-semibold">{props.titre}</h2>
          <p className="text-sm text-muted">{props.texte}</p>
        </div>
      </div>
      {props.children}
    </section>
  );
}
