/*
 * Shows teachers the lessons they have to confirm, the counts and the history, and opens the
 * confirmation dialog. The lessons are read once by fetchPastLessons, then sorted by classerCours
 * against a clock that ticks, and the cards, the table and the history draw on that one result.
 * Choosing a lesson sets ouvert, which mounts the dialog; its success runs confirme, which closes
 * it, remembers the lesson in valide and reads the list again. When the fresh list shows that
 * lesson with its new status, one timer takes the message away and another may scroll to the
 * history.
 */
import { CalendarDays, CircleCheck, ClipboardCheck, ClipboardList, Inbox } from 'lucide-react';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import type { Course } from '../../core/lessons/course';
import { REALTIME_TABLES_VALIDATIONS } from '../../core/realtime/realtime-tables';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useLang } from '../../l10n/site/lang-provider';
import { KpiCard, SectionCard } from '../../ui/cards';
import { EmptyState } from '../../ui/empty-state';
import { glisserVers } from '../../ui/glide';
import { Noms } from '../../ui/isolated';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { Message } from '../../ui/message';
import { pourProfs } from '../../ui/page-guard';
import { PageHeader } from '../../ui/page-header';
import { useDonnees } from '../../ui/use-donnees';
import { useMaintenant } from '../../ui/use-maintenant';
import { reprendreLesSuites } from './follow-ups';
import { LessonsToConfirm } from './lessons-to-confirm';
import { fetchPastLessons } from './past-lessons';
import { CourseValidationModal } from './validation-dialog';
import { ValidationHistory } from './validation-history';
import { classerCours } from './validation-lists';
import { VALIDATIONS_TEXTS } from './validations-page-texts';

/** How soon a page that is left open locks a lesson, or shows one that has begun. */
const PERIODE = 20_000;
/**
 * Milliseconds that the message of success stays, counted from when the list read again shows the
 * new status, not from the click: a slow network doesn't shorten it.
 */
const EN_VUE = 5_000;

/** Where teachers say what became of their lessons: they are paid by it. */
export default pourProfs(function MyValidationsPage({ user: prof }) {
  const { t } = useLang();
  const textes = textPicker(VALIDATIONS_TEXTS, useLangueAppli());
  const maintenant = useMaintenant(PERIODE);
  // Also read again on changes to the realtime tables, so the new status can arrive before the
  // read that confirme asks for.
  const { donnees, erreur, recharger } = useDonnees(
    () => fetchPastLessons(prof.id),
    [prof.id],
    REALTIME_TABLES_VALIDATIONS,
  );
  // The clock is a dependency because a lesson can change lists by time passing alone, with the
  // same data. Undefined or null data stays as it is, and the cards show an ellipsis.
  const classes = useMemo(() => donnees && classerCours(donnees, maintenant), [donnees, maintenant]);
  // Summed over the months of the history: 2 in one and 1 in another give 3. With 0 the empty list
  // says that all is validated, otherwise it names the number.
  const oublies = classes?.historique.reduce((total, { nonConfirmes }) => total + nonConfirmes, 0);
  const [ouvert, setOuvert] = useState<Course | null>(null);
  const [valide, setValide] = useState<Course | null>(null);
  const historique = useRef<HTMLDivElement>(null);
  // Not tied to the list: it runs when the page opens and again if the teacher's id changes, and a
  // failure leaves the page as it is.
  useEffect(() => {
    reprendreLesSuites(prof.id).catch(() => {}); // the next opening tries again
  }, [prof.id]);

  const confirme = useCallback(
    (cours: Course) => {
      // Closes the dialog if it still shows this lesson; one that was opened for another lesson in
      // the meantime stays.
      setOuvert((encore) => (encore?.id === cours.id ? null : encore));
      setValide(cours);
      recharger();
    },
    [recharger],
  );

  // False while nothing was validated, since no lesson has an undefined id, and while the list in
  // hand still has the lesson as scheduled.
  const estArrive = donnees?.some(({ id, status }) => id === valide?.id && status !== 'scheduled') ?? false;
  useEffect(() => {
    if (!estArrive) return;
    // valide is a dependency too: when a second lesson is validated, the cleanup stops the first
    // one's timer, which would otherwise take away the new message early.
    const oublier = setTimeout(() => setValide(null), EN_VUE);
    return () => clearTimeout(oublier);
  }, [estArrive, valide]);
  // The last one is shown where it stands from now on; before, the teacher goes on with the next.
  const toutEstDit = estArrive && classes?.aConfirmer.length === 0;
  useEffect(() => {
    if (!toutEstDit) return;
    // The short wait lets the page settle before it moves; the ref is looked up when the timer
    // fires, as the section may be gone by then. Once valide is forgotten toutEstDit is false
    // again, so a later last lesson scrolls anew.
    const montrer = setTimeout(() => historique.current && glisserVers(historique.current, 'start'), 200);
    return () => clearTimeout(montrer);
  }, [toutEstDit]);

  // False as soon as there is data or an error, so the spinner never stands beside the error line.
  // Both sections show the same element.
  const attente = !donnees && !erreur && <Chargement texte={t('tch.val.loading')} />;
  return (
    <div className="flex flex-col gap-4">
      <PageHeader
        kicker={t('tch.val.kicker')}
        title={t('tch.val.title')}
        subtitle={t('tch.val.subtitle')}
        icon={ClipboardCheck}
      />
      {valide && (
        <Message ton="emerald">
          Cours validé : <Noms noms={valide.allStudentNames} /> · {valide.subject}
        </Message>
      )}
      <div data-tutorial="validations-kpi" className="grid grid-cols-[repeat(auto-fit,minmax(4.5rem,1fr))] gap-3">
        <KpiCard
          label={t('tch.val.toValidate')}
          value={classes?.aConfirmer.length ?? '…'}
          icon={ClipboardList}
          accent="gold"
        />
        <KpiCard
          label={t('tch.val.validatedRecent')}
          value={classes?.recents ?? '…'}
          icon={CircleCheck}
          accent="turquoise"
        />
        <KpiCard label={t('tch.val.total60')} value={classes?.total ?? '…'} icon={CalendarDays} accent="blue" />
      </div>
      <p className="rounded-card border border-amber-line bg-amber-soft p-3 text-sm text-amber-ink">{textes.rule}</p>
      {erreur && <LigneErreur recharger={recharger} />}
      <SectionCard title={t('tch.val.coursesToValidate')} headerAccent="gold" padded={!classes?.aConfirmer.length}>
        {attente && <div className="min-h-dvh">{attente}</div>}
        {classes?.aConfirmer.length === 0 && (
          <EmptyState
            icon={Inbox}
            title={t('tch.val.noPending')}
            description={
              oublies ? `${textes.historyTitle} : ${oublies} ${textes.countUnconfirmed}` : t('tch.val.allValidated')
            }
          />
        )}
        {classes && (
          <LessonsToConfirm cours={classes.aConfirmer} prof={prof} maintenant={maintenant} ouvrir={setOuvert} />
        )}
      </SectionCard>
      <div id="validated-section" ref={historique} className="scroll-mt-28">
        <SectionCard title={textes.historyTitle} headerAccent="turquoise" padded={false}>
          <p className="px-4 py-3 text-sm text-muted">{textes.historyIntro}</p>
          {attente}
          {classes && <ValidationHistory prof={prof} mois={classes.historique} valide={valide?.id} />}
        </SectionCard>
      </div>
      {ouvert && (
        <CourseValidationModal
          key={ouvert.id}
          course={ouvert}
          actorId={prof.id}
          actorRole={prof.role}
          onClose={() => setOuvert(null)}
          onValidated={() => confirme(ouvert)}
        />
      )}
    </div>
  );
});
