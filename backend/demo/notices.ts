/*
 * Produces the demo notifications of students, parents, teachers and office staff. Some are
 * ready-made French texts, others are planning changes kept as structured data, and both pass
 * through one helper in `noticeRows` that adds the owner, id and time. The order of the entries
 * matters, because a notice's place in its user's list decides both its id and its age. Links and
 * metadata carry the ids of homework, lessons or support threads built by the neighbouring demo
 * modules.
 */
import type { Row } from '../server/database';
import { heureFr, jourFr, momentFr } from '../site/french-times';
import { avertissementAbsences } from '../site/teachers';
import { homeworkId } from './homework';
import { lessonId } from './lessons';
import { fullName, person, type Name } from './people';
import { demoId } from './rows';
import { threadId } from './support';
import { dayOf, weeklySlot, type Times } from './times';

/** Title, body, link and, where the notice leads to one thing, its id and what it is. */
type Notice = [title: string, body: string, link?: string | null, focus?: string, kind?: string];

/** What a parent hears of a child leads into the child's space. */
const inSpaceOf = (child: Name, path: string) =>
  `/parent-dashboard?enfant=${person(child)}&vers=${encodeURIComponent(path)}`;

/** Notices are stored in French, worded as the site and the app word them: that is how other languages find them. */
function written(times: Times): Partial<Record<Name, Notice[]>> {
  // Detached from `times`, so `at` must work without `this`.
  const { at } = times;
  // Day and month for a French text. The ISO day is split, reversed and cut to two parts:
  // 2030-03-09 becomes 09/03.
  const jourMois = (days: number) => dayOf(at(days, 12)).split('-').reverse().slice(0, 2).join('/');
  // Within a user, the first notice is the newest, and inserting one makes those after it older.
  // Times and counts repeat what the lesson plans say, such as Adam's make-up lesson on day 1 at
  // 17:00 or Sarah's on day 14 at 18:00. Nothing checks this, so a change in a plan has to be
  // carried over by hand.
  return {
    adam: [
      [
        'Nouveau devoir',
        'Leçon 4 : lire et recopier (pages 24 à 27) — 1 fichier de votre professeur',
        '/my-homework',
        homeworkId('à faire'),
        'homework',
      ],
      ['Nouvel examen', 'Contrôle de lecture', '/my-exams', homeworkId('examen à passer'), 'homework'],
      [
        'Examen prévu au prochain cours',
        "Votre prochain cours sera consacré à votre examen de niveau (Niveau 2 — Première moitié). Rendez-vous sur la page « Examens » afin de télécharger et d'imprimer votre examen avant le cours.",
        '/my-exams',
        homeworkId('examen prévu'),
        'homework',
      ],
      [
        '📝 Nouveau test à faire',
        'Niveau 2 — Première moitié — télécharge le sujet, puis rends ta copie.',
        '/my-exams',
        demoId('examen-2'),
        'book',
      ],
      [
        'Devoir corrigé par ton professeur',
        'Note : 16/20. Très soigné. Attention à la forme du ه en fin de mot.',
        '/my-homework',
        homeworkId('corrigé'),
        'homework',
      ],
      [
        'Examen corrigé par ton professeur',
        'Note : 14.5/20. Ton travail a été corrigé.',
        '/my-homework',
        homeworkId('examen corrigé'),
        'homework',
      ],
      [
        'Devoir bien reçu',
        'Ton professeur a bien reçu tous tes fichiers.',
        '/my-homework',
        homeworkId('reçu'),
        'homework',
      ],
      [
        'Fichiers incomplets',
        "Ton professeur n'a pas reçu tous tes fichiers — renvoie les fichiers manquants.",
        '/my-homework',
        homeworkId('incomplet'),
        'homework',
      ],
      [
        '✅ Corrigé et renvoyé : Leçon 2 : se présenter',
        `${fullName('mariam')} a corrigé votre travail (1 page). Ouvrez-le pour voir les annotations.`,
        '/my-homework',
        demoId('correction d’Adam'),
        'document_correction',
      ],
      [
        'Ton examen corrigé est arrivé',
        'Langue arabe — 1 page à consulter.',
        '/my-exams',
        demoId('examen corrigé d’Adam'),
      ],
      [
        '📖 Nouveau suivi de cours — Coran',
        `${fullName('ahmad')} a renseigné le suivi du cours du ${jourFr(at(-7, 12))}.`,
        '/my-tracking',
      ],
      [
        '🧾 Le tableau de votre cours est disponible',
        "3 mots notés par votre professeur. Vous pouvez le consulter et l'imprimer.",
        '/my-boards',
        demoId('tableau d’Adam'),
      ],
      [
        'Nouveaux manuels',
        'Votre professeur vous a attribué : Programme Nuvrel — Niveau 2, livre principal · Programme Nuvrel — Niveau 2, les règles.',
        '/my-books',
      ],
      [
        '✅ Demande de rattrapage acceptée',
        `Ton cours a été reprogrammé : ${momentFr(at(1, 17))}.`,
        '/my-planning',
        lessonId('coran-adam', 'rattrapage'),
        'course',
      ],
      [
        `🔔 Rappel : cours demain à ${heureFr(at(1, 17))} avec ${fullName('ahmad')}`,
        `17:00 — Coran avec ${fullName('ahmad')} (heure de Paris)`,
        '/my-planning',
      ],
      [
        `⏰ Cours dans 3 h : Langue arabe à ${heureFr(times.minutes(180))}`,
        `${heureFr(times.minutes(180))} — Langue arabe avec ${fullName('mariam')} (heure de Paris)`,
        '/my-planning',
      ],
      [
        '⭐ Votre cours vient de se terminer — notez votre professeur',
        `Votre cours de Coran (${momentFr(at(-5, 17, 30))}) vient de se terminer. Votre évaluation nous aide à maintenir un enseignement de qualité.`,
        '/my-ratings',
      ],
      [
        '📊 Ton bilan de la semaine',
        '2 cours effectués · 1 absence(s) · 0 reporté(s) · moyenne 15.5 · 3 cours prévus la semaine prochaine',
        '/my-tracking',
      ],
      ['🎉 Niveau validé — bienvenue au niveau 2', 'Note obtenue : 16.5/20.', '/my-grades'],
      [
        'Message du bureau',
        'Bonjour Adam ! Cela venait de notre côté, c’est réparé. Bon cours !',
        '/support',
        threadId('adam'),
        'support_thread',
      ],
    ],
    lina: [['Nouveau devoir', 'Leçon 4 : lire et recopier', '/my-homework', homeworkId('de Lina'), 'homework']],
    nadia: [
      ['Étudiant ajouté à ton compte', 'Lina Benali', '/parent-dashboard'],
      [
        `🔔 Rappel : cours de Adam demain à ${heureFr(at(1, 17))}`,
        `17:00 — Coran avec ${fullName('ahmad')} (heure de Paris)`,
        inSpaceOf('adam', '/my-planning'),
      ],
      [
        '📊 Bilan de la semaine — Lina',
        '1 cours effectué · 1 absence(s) · 2 cours prévus la semaine prochaine',
        inSpaceOf('lina', '/my-tracking'),
      ],
      ["Demande d'ajout refusée", 'Motif du bureau : non précisé', '/parent-dashboard'],
    ],
    sarah: [
      ['📩 Deux absences consécutives — Coran', avertissementAbsences, '/my-tracking'],
      [
        "Assiduité : trop d'absences sans prévenir sur votre session NVR-1096",
        "Sur les 8 cours prévus de votre session de Coran, vous avez été absent(e) sans prévenir le bureau à 2 cours (25 %). Merci de prévenir le bureau avant chaque absence : c'est la condition pour qu'un cours puisse être rattrapé.",
        '/my-sessions',
      ],
      [
        `Absence du professeur — votre cours de Coran du ${momentFr(at(-3, 18))}`,
        `Professeur absent le ${momentFr(at(-3, 18))} (Coran). Le cours est ajouté en fin de session (${momentFr(at(14, 18))}). Vous pouvez le reporter à un autre jour de la même semaine depuis votre espace.`,
        '/my-planning',
      ],
      [
        '✅ Changement de créneau appliqué',
        `Coran — Ancien horaire : lundi 14h00. Nouvel horaire : mardi 15h30. À partir du ${jourFr(at(2, 12)).replace(/^\S+ /, '')} ${dayOf(at(2, 12)).slice(0, 4)}. 3 cours ont été replacés sur tes nouveaux créneaux. Aucun cours n'a été perdu.`,
        '/my-planning',
      ],
      [
        'Renouvellement : paiement à effectuer',
        'Votre session Coran a été renouvelée (96€). Réglez par PayPal ou virement — les instructions vous ont été envoyées par email.',
        '/my-payments',
      ],
      [
        'Délai de paiement accordé',
        `Vous avez jusqu'au ${jourMois(5)} pour régler 96 EUR (session Coran). Vos cours reprennent normalement.`,
        '/my-payments',
      ],
      [
        'Vous êtes désormais responsable de la session',
        'Votre abonnement est actif : les prochains prélèvements de la session NVR-1075 seront effectués sur votre compte.',
        '/my-payments',
      ],
      [
        '📜 Votre attestation est disponible — Attestation de scolarité',
        'Attestation n° NVR-0142. Ouvrez « Mes attestations » pour la consulter et la télécharger.',
        '/my-attestations',
        demoId('attestation de Sarah'),
      ],
      [
        '🎉 Votre témoignage a été publié',
        "Merci pour votre confiance : votre témoignage est maintenant visible sur le site de l'institut.",
        '/my-testimonial',
      ],
      ["✅ Demande d'abonnement acceptée", "Ta demande de modification d'abonnement a été acceptée.", '/my-requests'],
    ],
    youssef: [
      [
        '✅ Demande de pause acceptée',
        `Ta session sera mise en pause à partir du ${jourFr(at(-10, 9))}.`,
        '/my-sessions',
      ],
      [
        'Session mise en pause par le bureau',
        'Votre session Langue arabe est en pause. 5 cours seront reprogrammés à la reprise. Contactez le bureau pour la reprise (3 mois maximum).',
        '/my-sessions',
      ],
      [
        "❌ Demande d'arrêt refusée",
        "Ta demande d'arrêt de session a été refusée par le bureau. Motif : une session payée est en cours.",
        '/my-requests',
      ],
      [
        'Paiement en retard',
        'Votre paiement de 72 EUR est en retard. Régularisez pour éviter la suspension de votre session.',
        '/my-payments',
      ],
      [
        'Session suspendue — paiement attendu',
        "Votre session Langue arabe est suspendue jusqu'à réception du paiement. Vos cours à venir sont gelés et votre créneau n'est plus réservé. Régularisez pour reprendre.",
        '/my-payments',
      ],
      [
        'Arrêt accepté — un dernier prélèvement est prévu',
        `Une session déjà effectuée n'a pas encore été prélevée : 96 € seront prélevés le ${jourFr(at(6, 9))}, à la date prévue. Votre abonnement s'arrêtera ensuite.`,
        '/my-payments',
      ],
      [
        'Rattrapage déplacé par le bureau',
        `Votre cours de rattrapage a lieu le ${momentFr(at(3, 19))} (heure de Paris).`,
        '/my-planning',
      ],
      [
        '⭐ Ton avis compte !',
        "Tu suis des cours avec nous depuis un moment : partage ton expérience, ton témoignage aidera d'autres élèves.",
        '/my-testimonial',
      ],
    ],
    ahmad: [
      ['📚 واجب جديد مُستلم', 'Sourate An-Naba, versets 1 à 16', '/homework', homeworkId('rendu seul'), 'homework'],
      [
        'Nouvel élève inscrit',
        'Un nouvel élève rejoint vos cours : Rayan Cherif. Acceptez son invitation Zoom avant le 1er cours.',
        '/my-students',
      ],
      [
        '⚠ Un cours comptabilisé a été annulé par le bureau',
        `Le bureau a modifié le statut de ton cours (Coran, ${momentFr(at(-9, 17))}) vers "annulé". Il n'est plus compté dans ton salaire.`,
        '/my-salary',
      ],
      [
        'فتح استثنائي لتأكيد حصة — Déverrouillage de confirmation',
        `يمكنك الآن تأكيد حصة ${fullName('rayan')} خلال 48 ساعة. — Vous pouvez confirmer le cours de ${fullName('rayan')} dans les 48 heures.`,
        '/my-validations',
        lessonId('coran-rayan', '0/-1'),
      ],
      [
        'Message du bureau',
        'وعليكم السلام، نعم، ستجدها في كشف هذا الشهر.',
        '/my-support',
        threadId('ahmad'),
        'support_thread',
      ],
    ],
  };
}

/** Changes of a teacher's planning are stored as data; the app writes the sentence in the reader's language. */
function planning(times: Times): Partial<Record<Name, Row[]>> {
  // The parts below are spread into several changes. The copies are shallow, so changes about one
  // student share the same `students` array and should not be modified in place.
  const { at } = times;
  // The member of staff behind most of the changes. The role is stored next to the name, so a
  // reader can tell office, parent, student and system apart.
  const salma = { role: 'agent_female', name: fullName('salma') };
  // For changes that no person made, here the renewal of a session and the restored lessons.
  const system = { role: 'system', name: '' };
  // Goes through the same `weeklySlot` as the session rows, so slots in a notice have the same
  // form as those of a session. The length is fixed at 60 minutes, which fits the lessons
  // described here.
  const slot = (days: number, hour: number, minute = 0) => weeklySlot(at(days, hour, minute), 60);
  // Who and what a change is about. The student is given both as a list and as a single name. Each
  // change spreads this after its `kind` and then adds its own columns, which would win over these
  // on a clash.
  const adam = {
    students: [{ name: fullName('adam') }],
    student_name: fullName('adam'),
    subject: 'Coran',
    duration: 60,
  };
  // Used for both teachers: Ahmad hears of the new session and its new slot, Mariam of a student
  // who leaves her.
  const rayan = {
    students: [{ name: fullName('rayan') }],
    student_name: fullName('rayan'),
    subject: 'Coran',
    duration: 60,
  };
  // Sarah's lessons are with Mariam, so this part appears in Mariam's list only.
  const sarah = {
    students: [{ name: fullName('sarah') }],
    student_name: fullName('sarah'),
    subject: 'Coran',
    duration: 60,
  };
  // Two students share the lesson, so there is no single `student_name` here, and a reader has to
  // take the names from `students`.
  const pair = {
    students: [{ name: fullName('adam') }, { name: fullName('lina') }],
    subject: 'Langue arabe',
    level: 2,
    duration: 60,
  };
  // The columns depend on `kind`, and the dates of an item on its `op`: 'moved' has an old and a
  // new date, 'removed' only the old one, 'added' only the new one. Dates follow the lesson plans.
  // Youssef's removed lessons on days -9, -2 and 5 are his slot of day 5 in weeks -2 to 0, and
  // Rayan's new session starts on day -21 because his plan begins at week -3 and has six lessons.
  return {
    ahmad: [
      {
        kind: 'course_modified',
        ...adam,
        actor: salma,
        items: [{ op: 'moved', old_date: at(-5, 17, 30), new_date: at(1, 17), new_duration: 60 }],
        reason: 'Rendez-vous médical',
      },
      {
        kind: 'course_reported',
        ...adam,
        actor: { role: 'student', name: fullName('adam') },
        old_date: at(9, 17, 30),
        new_date: at(10, 17),
        items: [{ op: 'replacement', old_date: at(9, 17, 30), new_date: at(10, 17), duration: 60 }],
      },
      {
        kind: 'slots_changed',
        ...rayan,
        actor: salma,
        old_slots: [slot(3, 15)],
        slots: [slot(0, 16)],
        first_date: at(7, 16),
      },
      {
        kind: 'student_absent',
        ...adam,
        actor: { role: 'parent', name: fullName('nadia') },
        date: at(-5, 17, 30),
        status_after: 'absent_justified',
        declared_at: at(-6, 20),
        comment: 'Rendez-vous médical',
        items: [{ duration: 60 }],
      },
      {
        kind: 'session_new',
        ...rayan,
        actor: salma,
        first_date: at(-21, 16),
        slots: [slot(0, 16)],
        count: 6,
        mode: 'individuel',
        student_age: 12,
        student_gender: 'male',
        quran_reading_level: 'Lit lentement',
        quran_profile: {
          memorized_juz: ['30'],
          revision_level: 'average',
          talqin: true,
          qiraa: 'hafs',
          study_frequency: 'several_week',
          tajwid_studied: false,
        },
      },
      {
        kind: 'session_renewed',
        ...adam,
        actor: system,
        first_date: at(-14, 17),
        last_date: at(9, 17, 30),
        slots: [slot(2, 17, 30)],
        count: 8,
      },
      {
        kind: 'courses_cancelled',
        students: [],
        student_name: fullName('youssef'),
        subject: 'Langue arabe',
        actor: salma,
        reason: 'pause',
        items: [-9, -2, 5].map((days) => ({ op: 'removed', old_date: at(days, 18) })),
      },
    ],
    mariam: [
      {
        kind: 'planning_changed',
        ...pair,
        actor: salma,
        items: [3, 10, 17].map((days) => ({ op: 'moved', old_date: at(days - 1, 14), new_date: at(days, 14) })),
      },
      { kind: 'courses_added', ...sarah, actor: salma, items: [{ op: 'added', new_date: at(14, 18), duration: 60 }] },
      { kind: 'courses_restored', ...pair, actor: system, items: [{ op: 'added', new_date: at(10, 14) }] },
      {
        kind: 'teacher_change_in',
        ...sarah,
        actor: salma,
        student_age: 34,
        old_teacher_name: fullName('ahmad'),
        courses_count: 6,
        slots: [slot(4, 18)],
      },
      { kind: 'teacher_change_out', ...rayan, actor: salma, new_teacher_name: fullName('ahmad'), courses_count: 4 },
      {
        kind: 'course_teacher_in',
        ...adam,
        actor: salma,
        old_teacher_name: fullName('ahmad'),
        items: [{ op: 'replacement', new_date: at(9, 17, 30) }],
      },
      {
        kind: 'course_teacher_out',
        ...sarah,
        actor: salma,
        new_teacher_name: fullName('ahmad'),
        items: [{ op: 'replacement', new_date: at(11, 18) }],
      },
    ],
  };
}

/**
 * Collects the rows user by user: first the written notices, then the planning changes, then one
 * that has been read, and last the requests for the office. A teacher's planning changes are
 * therefore older than the written notices of the same teacher.
 */
export function noticeRows(times: Times): Row[] {
  // Not just the result: `add` also counts in it, so rows should be added through `add` and none
  // removed along the way.
  const rows: Row[] = [];
  // The one place where rows are made. The caller's data may replace category, severity and the
  // read flag, but not the id, the owner or the creation time.
  const add = (user: Name, data: Row) => {
    // How many notices this user has so far, starting at 0. It is counted per user, so adding a
    // notice for one person leaves the ids and times of the others as they were.
    const place = rows.filter((row) => row.user_id === person(user)).length;
    // The newest notice is 20 minutes old and each further one 190 minutes older: places 0, 1 and
    // 2 give 20, 210 and 400 minutes. Ahmad has five written notices, so his first planning change
    // is at place 5 and 970 minutes old. The id contains the place as well, so reordering a user's
    // notices gives them other ids.
    rows.push({
      category: 'course',
      severity: 'info',
      is_read: false,
      ...data,
      id: demoId(`notification ${user} ${place}`),
      user_id: person(user),
      created_at: new Date(times.now.getTime() - (place * 190 + 20) * 60_000),
    });
  };
  // `Object.entries` returns plain string keys, and the cast brings the names back so that `add`
  // accepts them. Users without an entry are simply not visited.
  for (const [user, notices] of Object.entries(written(times)) as [Name, Notice[]][]) {
    // The last three parts of a notice may be missing and are then undefined, which the next two
    // lines deal with.
    for (const [title, body, link, focus, kind] of notices) {
      // Without a focus there is no metadata at all. A focus without a kind, as for Adam's board,
      // still gives metadata, with `focus_kind` undefined.
      const metadata = focus ? { focus_id: focus, focus_kind: kind } : null;
      // The focus is added with a question mark, so a notice that has one needs a link without a
      // query. The links into a child's space already contain one, and those notices carry no
      // focus.
      add(user, { title, body, link: link && focus ? `${link}?focus=${focus}` : link, metadata });
    }
  }
  // Runs after the written notices because the place continues from there; swapping the two loops
  // would change the ids and ages of a teacher's notices.
  for (const [user, changes] of Object.entries(planning(times)) as [Name, Row[]][]) {
    for (const change of changes) {
      // The change comes last, so it could bring its own `updated_at`; none of those above does.
      const metadata = { tn: 1, updated_at: times.at(-1, 11), ...change };
      // Title, body and link are the same for each planning change. What happened is found in the
      // metadata only, so a reader that shows just the text cannot tell them apart.
      add(user, { title: 'Planning modifié', body: 'Votre planning a changé.', link: '/my-planning', metadata });
    }
  }
  // Read already, so that "all" shows more than "unread".
  add('adam', {
    title: 'Message du bureau',
    body: 'Bienvenue chez Nuvrel !',
    link: '/support',
    is_read: true,
    read_at: times.at(-3, 9),
  });

  // One id for the link, the metadata and the task key, so that all three lead to the same
  // request.
  const requestId = demoId('ajout de Safa');
  // Both members of staff get a row of their own for the same request. `as const` keeps the two
  // names as literals; as plain strings they would not be accepted as `Name`.
  for (const user of ['salma', 'bilal'] as const) {
    // Replaces the default category and adds the columns of a task. The task key is made from the
    // link and the moment of the request, day -1 at 20:00 in milliseconds. It contains nothing
    // about the user, so both rows have the same key although their ids differ.
    add(user, {
      category: 'request',
      title: "Demande d'ajout d'étudiant (parent)",
      body: 'Safa Benali',
      link: `/parent-management?focus=${requestId}`,
      metadata: { kind: 'parent_add_request', requestId, focus_id: requestId, focus_kind: 'parent_add_request' },
      task_key: `request:/parent-management?focus=${requestId}:${times.at(-1, 20).getTime()}`,
      scope: 'agents_female',
      status: 'pending',
    });
  }
  // The rows are grouped by the order of the calls, not sorted by time, so a reader that wants the
  // newest first has to sort by `created_at`.
  return rows;
}
