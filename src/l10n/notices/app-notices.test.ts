/*
 * Translates a list of French notices into four languages and looks for French words left in the
 * result. Each notice goes through the title and the body translators, and the words of both
 * results are compared with the words of the French source. Names and remarks that people wrote
 * are first required to be present, then taken out, so that they don't count as French left
 * behind. A new wording of a notice has to be added to the list by hand to be covered, except for
 * planned exams, whose text comes from the function that writes them.
 */
import { describe, expect, it } from 'vitest';
import { libelleExamen, messageExamenPrevu } from '../exams';
import { traduireCorpsNotification } from './bodies';
import { traduireTitreNotification } from './titles';

type Notice = { titre: string; corps: string; /** What people wrote: it stays as written. */ libre?: string[] };

const examenPrevu = (libelle: string): Notice => messageExamenPrevu(libelle, 'fr');

/** Every French notice that the app itself writes to a student, by who writes it. */
const NOTICES: Record<string, Notice[]> = {
  'homework and exams given': [
    { titre: 'Nouveau devoir', corps: 'Fiche 12 (pages 3 à 5) — 1 fichier de votre professeur', libre: ['Fiche 12'] },
    { titre: 'Nouveau devoir', corps: 'Fiche 12 (page 3)', libre: ['Fiche 12'] },
    { titre: 'Nouvel examen', corps: 'Examen — Niveau 3 — 2 fichiers de votre professeur' },
  ],
  'tests given': [
    { titre: '📝 Nouveau test à faire', corps: 'Test de niveau — à rendre avant le 2026-03-15' },
    { titre: '📝 Nouveau test à faire', corps: 'Test de niveau' },
    {
      titre: '📝 Nouveau test à faire',
      corps: 'Niveau 2 — Première moitié — télécharge le sujet, puis rends ta copie.',
    },
  ],
  'work marked': [
    {
      titre: 'Examen corrigé par ton professeur',
      corps: 'Note : 12.5/20. Relis la leçon.',
      libre: ['Relis la leçon.'],
    },
    { titre: 'Devoir corrigé par ton professeur', corps: 'Note : 15/20. Ton travail a été corrigé.' },
    { titre: 'Devoir corrigé par ton professeur', corps: 'Ton travail a été corrigé.' },
    { titre: 'Ton examen corrigé est arrivé', corps: 'Langue arabe — 2 pages à consulter.' },
    { titre: 'Ton examen corrigé est arrivé', corps: '1 page à consulter.' },
    {
      titre: '✅ Corrigé et renvoyé : Exercice 4',
      corps: 'Mariam Hassan a corrigé votre travail (2 pages). Ouvrez-le pour voir les annotations.',
      libre: ['Mariam Hassan'],
    },
  ],
  'files received': [
    { titre: 'Devoir bien reçu', corps: 'Ton professeur a bien reçu tous tes fichiers.' },
    {
      titre: 'Fichiers incomplets',
      corps: "Ton professeur n'a pas reçu tous tes fichiers — renvoie les fichiers manquants.",
    },
  ],
  'textbooks given': [
    {
      titre: 'Nouveaux manuels',
      corps: 'Votre professeur vous a attribué : Médine, tome 1 · Les règles.',
      libre: ['Médine, tome 1 · Les règles.'],
    },
    { titre: 'Nouveaux manuels', corps: 'Votre professeur vous a attribué de nouveaux manuels.' },
  ],
  'exams planned': [
    examenPrevu(libelleExamen(3, 'second_half')),
    examenPrevu(libelleExamen(-2, 'level_exam')),
    examenPrevu('Tamhidi B'),
    examenPrevu(''),
  ],
  'class boards': [
    {
      titre: '🧾 Le tableau de votre cours est disponible',
      corps: "1 mot noté par votre professeur. Vous pouvez le consulter et l'imprimer.",
    },
    {
      titre: '🧾 Le tableau de votre cours est disponible',
      corps: "12 mots notés par votre professeur. Vous pouvez le consulter et l'imprimer.",
    },
  ],
};

// Words that are the same in French and in English or Spanish.
const COMMUNS = ['test', 'page', 'pages', 'examen', 'annotations', 'disponible', 'tamhidi', 'alif'];
/**
 * Only runs of four letters or more count, in lower case: "Fiche 12 (pages 3 à 5)" gives "fiche"
 * and "pages". Short words such as "de" would clash with Spanish, so a leftover "par" goes
 * unnoticed. A text without such a run makes match return null, hence the empty list.
 */
const mots = (texte: string) => texte.toLowerCase().match(/\p{L}{4,}/gu) ?? [];

describe.each(['en', 'ar', 'ru', 'es'])('in %s', (lang) => {
  it.each(Object.entries(NOTICES))('nothing French is left of notices about %s', (_sujet, notices) => {
    for (const { titre, corps, libre = [] } of notices) {
      // The body translator gets the French title, not the translated one, because it compares it
      // with French titles to choose its rules.
      const affiche = `${traduireTitreNotification(titre, lang)}\n${traduireCorpsNotification(corps, lang, titre)}`;
      for (const texte of libre) expect(affiche).toContain(texte);
      // A string pattern replaces the first occurrence only, so a free text that is shown twice
      // would leave its second copy to be counted.
      const traduit = libre.reduce((reste, texte) => reste.replace(texte, ''), affiche);
      const francais = new Set(mots(`${titre} ${corps}`));
      // A word fails only if it also stands in the source, so French that a translation brings in
      // by itself is not caught.
      const restes = mots(traduit).filter((mot) => francais.has(mot) && !COMMUNS.includes(mot));
      // The displayed text is the failure message, which shows where the leftover words stand.
      expect(restes, affiche).toEqual([]);
    }
  });
});
