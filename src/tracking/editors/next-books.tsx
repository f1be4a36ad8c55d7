/*
 * Offers two lists of books, one for the main book and one for the rules book, and hands the
 * choice to the parent as part of the exam. Books and levels are loaded together and grouped by
 * level for each role; until they are there, both lists are disabled. The choice isn't kept here:
 * it goes up through `changer` and comes back in `examen`.
 */
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { fetchLevels, fetchLibraryBooks } from '../../programme/library/library-service';
import { ChampListe } from '../../ui/field';
import { LigneErreur } from '../../ui/list-state';
import { useDonnees } from '../../ui/use-donnees';
import { useMots } from './editor-fields';
import { livresParNiveau, type SuiviLecture } from './suivi-lecture';
import { SUIVI_LECTURE_TEXTS } from './suivi-lecture-texts';

type Examen = NonNullable<SuiviLecture['exam_done']>;

interface Props {
  examen: Examen;
  changer: (examen: Examen) => void;
}

/**
 * Ties a role to its label and to the two fields of the exam that it fills. `as const` keeps the
 * keys literal, so that `examen[id]` and `t[texte]` are typed.
 */
const CHOIX = [
  { role: 'main', texte: 'mainBook', id: 'next_text_book_id', titre: 'next_text_book_title' },
  { role: 'rules', texte: 'rulesBook', id: 'next_rules_book_id', titre: 'next_rules_book_title' },
] as const;

/** After a passed exam: the books that the student gets for the next level. */
export function LivresSuivants({ examen, changer }: Props) {
  const langue = useLangueAppli();
  const mot = useMots();
  const t = textPicker(SUIVI_LECTURE_TEXTS, langue);
  const etat = useDonnees(
    async () => {
      // If either request fails there is no data at all, and the error line offers to load both
      // again.
      const [livres, niveaux] = await Promise.all([fetchLibraryBooks('manual'), fetchLevels()]);
      return { livres, niveaux };
    },
    [],
    ['books', 'program_levels'],
  );
  const { livres = [], niveaux = [] } = etat.donnees ?? {};
  return (
    <div className="flex flex-col gap-3 border-t border-line pt-3">
      <h4 className="font-semibold">{t.nextBooks}</h4>
      {etat.erreur && <LigneErreur recharger={etat.recharger} />}
      {CHOIX.map(({ role, texte, id, titre }) => {
        const groupes = livresParNiveau(livres, niveaux, role, langue);
        const choisi = examen[id] ?? '';
        // False while the books are loading, and for a stored book that has left the library. The
        // list then gets an extra option with the stored title, or the id for want of one, so that
        // the earlier choice stays visible.
        const present = groupes.some((groupe) => groupe.livres.some((livre) => livre.id === choisi));
        return (
          <ChampListe
            key={role}
            libelle={t[texte]}
            aide={etat.donnees && groupes.length === 0 ? t.noBook : undefined}
            disabled={!etat.donnees}
            value={choisi}
            onChange={(e) => {
              // Id and title change together, so the record can name its book without the library.
              // The empty choice finds no book and sets both to undefined; the rest of the exam is
              // carried over.
              const livre = livres.find((un) => un.id === e.target.value);
              changer({ ...examen, [id]: livre?.id, [titre]: livre?.title });
            }}
          >
            <option value="">{etat.donnees || etat.erreur ? mot('choose') : t.loading}</option>
            {choisi && !present && <option value={choisi}>{examen[titre] ?? choisi}</option>}
            {groupes.map(({ niveau, livres: duNiveau }) => (
              <optgroup key={niveau} label={niveau ?? t.noLevel}>
                {duNiveau.map((livre) => (
                  <option key={livre.id} value={livre.id}>
                    {livre.title}
                    {livre.pageCount !== null && ` · ${livre.pageCount} p.`}
                  </option>
                ))}
              </optgroup>
            ))}
          </ChampListe>
        );
      })}
      {etat.donnees?.livres.length === 0 && <p className="text-sm text-muted">{t.emptyLibrary}</p>}
      <p className="text-sm text-muted">{t.nextBooksNote}</p>
    </div>
  );
}
