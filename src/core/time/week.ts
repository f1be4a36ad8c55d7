/** Saturday, 00:00 on the device's clock: the centre's week runs from Saturday to Friday. */
export function debutSemaine(date: Date): Date {
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() - ((date.getDay() + 1) % 7));
}

export function ajouterJours(date: Date, jours: number): Date {
  const suite = new Date(date);
  suite.setDate(suite.getDate() + jours);
  return suite;
}

export function ajouterMois(date: Date, mois: number): Date {
  const suite = new Date(date);
  suite.setMonth(suite.getMonth() + mois);
  return suite;
}
