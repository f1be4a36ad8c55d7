/*
 * Shows whether the office that serves a person is open, worked out from the stored settings and
 * the current time. useBureau makes the verdict and EtatBureau takes it as a prop: an open office
 * gets a plain row with its hours, a closed one a row that unfolds to a notice. The notice is the
 * office's own text where there is one, with its places in braces filled in, and otherwise the
 * built-in words with hours, closed days and reopening.
 */
import { Clock, MessageCircle } from 'lucide-react';
import { Fragment, type ReactNode } from 'react';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { carreIcone, carte, ligne } from '../../ui/classes';
import { Repliable } from '../../ui/folding';
import { TexteChiffre } from '../../ui/isolated';
import { FOND } from '../../ui/tones';
import { useDonnees } from '../../ui/use-donnees';
import { useMaintenant } from '../../ui/use-maintenant';
import { contextFromGender, isOfficeOpen, nextOfficeOpening, type OfficeHours } from './office-hours';
import { CLOSED_NOTICE_TEXTS } from './office-texts';
import {
  customClosedMessage,
  formatClosedDaysLine,
  formatOpeningHours,
  formatOpeningHoursDetail,
  formatReopenDate,
  formatReopenDateTime,
  reopeningLine,
} from './office-words';
import { loadSupportSettings } from './support-settings-service';

export interface Bureau {
  heures: OfficeHours;
  ouvert: boolean;
}

/** The office that serves a person of this gender, and whether it is open now; null while nobody knows. */
export function useBureau(gender: string | null): Bureau | null {
  const { donnees } = useDonnees(() => loadSupportSettings(), [], ['support_settings']);
  // Taking the time from a hook lets the verdict change while the page stays open, for instance
  // when the closing hour passes.
  const maintenant = new Date(useMaintenant(30_000));
  // Without settings this is undefined and the hook gives null. A gender other than 'female', null
  // included, leads to the brothers' office.
  const heures = donnees?.[contextFromGender(gender)];
  return heures ? { heures, ouvert: isOfficeOpen(heures, maintenant) } : null;
}

interface Props {
  bureau: Bureau | null;
  /** Only a closed office is worth a word. */
  siFerme?: boolean;
  /** Nothing can be sent until it opens: the form itself says so. */
  sansEnvoi?: boolean;
}

/** The office's state in one row; closed, it unfolds to all that the office says. */
export function EtatBureau({ bureau, siFerme = false, sansEnvoi = false }: Props) {
  const langue = useLangueAppli();
  const t = CLOSED_NOTICE_TEXTS[langue];
  // An unknown state draws nothing, so that a page still loading doesn't claim that the office is
  // closed.
  if (!bureau || (siFerme && bureau.ouvert)) return null;
  const { heures, ouvert } = bureau;
  if (ouvert) {
    return (
      <div className={`${carte} ${ligne}`}>
        <span className={`${carreIcone} ${FOND.emerald}`}>
          <MessageCircle />
        </span>
        <span className="min-w-0 flex-1">
          <span className="block font-semibold">{t.online}</span>
          <span className="block text-sm text-muted">
            <TexteChiffre>{formatOpeningHours(heures, langue)}</TexteChiffre>
          </span>
        </span>
      </div>
    );
  }
  // With words of the office's own the row starts unfolded, so a holiday notice is seen at once.
  // The built-in notice starts folded, as the subtitle already names the reopening.
  return (
    <div className={`${carte} overflow-hidden`}>
      <Repliable
        signe={
          <span className={`${carreIcone} ${FOND.amber}`}>
            <Clock />
          </span>
        }
        titre={t.offline}
        sousTitre={reopeningLine(heures, langue)}
        ouvert={customClosedMessage(heures, langue) !== null}
      >
        <ClosedOfficeNotice heures={heures} sansEnvoi={sansEnvoi} />
      </Repliable>
    </div>
  );
}

/** What the office says while it is closed: its own words, or those that are built in. */
function ClosedOfficeNotice({ heures, sansEnvoi }: { heures: OfficeHours; sansEnvoi: boolean }) {
  const langue = useLangueAppli();
  const own = customClosedMessage(heures, langue);
  // Own words replace the built-in notice whole. sansEnvoi has no part in them: it only drops the
  // built-in title and the invitation to write.
  if (own) return <ClosedTemplate template={own} heures={heures} />;
  const t = CLOSED_NOTICE_TEXTS[langue];
  return (
    <div className="flex flex-col gap-2 text-sm">
      {!sansEnvoi && (
        <>
          <p className="font-semibold">{t.title}</p>
          <p>{t.intro}</p>
        </>
      )}
      <div>
        <p className="text-muted">{t.hours}</p>
        <p>
          <TexteChiffre>{formatOpeningHoursDetail(heures, langue)}</TexteChiffre>
        </p>
        <p className="font-semibold">{formatClosedDaysLine(heures, langue)}</p>
      </div>
      {reopeningLine(heures, langue) && <p className="font-semibold">{reopeningLine(heures, langue)}.</p>}
    </div>
  );
}

/**
 * The outer group captures, so split keeps the places as parts: "Écrivez à {email}." gives
 * "Écrivez à ", "{email}" and ".". The inner group must not capture, or each name would come out
 * again without its braces. A new place needs an entry here and in `places`.
 */
const PLACES = /(\{(?:email|horaires|horaires_detail|jours_fermes|reouverture|date_reouverture)\})/;

/** The office's words with their places filled in: `{email}`, `{horaires}`, `{reouverture}`… */
function ClosedTemplate({ template, heures }: { template: string; heures: OfficeHours }) {
  const langue = useLangueAppli();
  // Null when the office has no open day. The replacement below then takes out the whole sentence
  // around a reopening place: "Congés. Retour : {date_reouverture}. Merci." becomes "Congés.
  // Merci."
  const opening = nextOfficeOpening(heures);
  // Where nobody knows the day, nothing is said of it.
  const words = opening ? template : template.replace(/[^\n.!?]*\{(date_)?reouverture\}[^\n.!?]*[.!?]?/g, '').trim();
  // Functions, so that only the places that occur in the text are formatted. The keys carry their
  // braces because they are compared with the parts as split gives them.
  const places: Record<string, () => ReactNode> = {
    '{email}': () => (
      <a href={`mailto:${heures.email}`} className="text-blue underline">
        <bdi>{heures.email}</bdi>
      </a>
    ),
    '{horaires}': () => (
      <strong>
        <TexteChiffre>{formatOpeningHours(heures, langue)}</TexteChiffre>
      </strong>
    ),
    '{horaires_detail}': () => <TexteChiffre>{formatOpeningHoursDetail(heures, langue)}</TexteChiffre>,
    '{jours_fermes}': () => <strong>{formatClosedDaysLine(heures, langue)}</strong>,
    '{reouverture}': () => (
      <strong>
        {CLOSED_NOTICE_TEXTS[langue].reopen} : {opening && formatReopenDateTime(opening, langue)}
      </strong>
    ),
    '{date_reouverture}': () => <strong>{opening && formatReopenDate(opening, langue)}</strong>,
  };
  // A part without an entry in `places` is ordinary text and may hold bold marks. dir="auto" lets
  // the text set its own direction, since it can be in another language than the app. The
  // reopening line is added only when the template doesn't name the reopening itself, or it would
  // be said twice.
  return (
    <div className="flex flex-col gap-2 text-sm">
      <p dir="auto" className="whitespace-pre-wrap">
        {words.split(PLACES).map((part, rank) => (
          <Fragment key={rank}>{places[part]?.() ?? renderBoldStars(part)}</Fragment>
        ))}
      </p>
      {opening && !/\{(date_)?reouverture\}/.test(template) && (
        <p className="font-semibold">{reopeningLine(heures, langue)}</p>
      )}
    </div>
  );
}

/** "**word**" in bold. */
function renderBoldStars(text: string): ReactNode {
  // The captured words land on odd ranks: "a **b** c" splits into "a ", "b" and " c", and rank 1
  // is bold. The lazy `.+?` stops at the nearest closing stars, so two bold words on a line stay
  // apart.
  return text.split(/\*\*(.+?)\*\*/).map((part, rank) => (rank % 2 ? <strong key={rank}>{part}</strong> : part));
}
