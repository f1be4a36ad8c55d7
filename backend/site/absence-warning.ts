/** The office's warning, in the wording that the app translates. */
export const AVERTISSEMENT_ABSENCES = [
  'Nous avons constaté plusieurs absences à vos cours.',
  'Nous vous rappelons que toute absence doit impérativement être signalée et justifiée dans les meilleurs délais.',
  'Merci de nous indiquer la raison de vos absences afin que nous puissions assurer un bon suivi de votre formation.',
  "Si vous rencontrez une difficulté particulière, n'hésitez pas à nous en informer afin que nous puissions trouver une solution adaptée.",
  'Nous vous remercions de votre retour dans les plus brefs délais.',
].join('\n\n');
