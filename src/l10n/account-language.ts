import { estLangue, langueDonnees, type Langue, type LangueDonnees } from './langue';

/** What a profile says about its language; the country is free text that the user typed. */
export interface ProfilLangue {
  preferred_lang?: string | null;
  country?: string | null;
  timezone?: string | null;
}

/** Country names and codes in the languages in which people type them. The Maghreb reads French. */
const PAYS: Record<Langue, string> = {
  fr: `
    FRANCE, FR, فرنسا, BELGIQUE, BELGIE, BELGIUM, BE, SUISSE, SWITZERLAND, CH, LUXEMBOURG, MONACO,
    CANADA, QUEBEC, SENEGAL, MALI, مالي, GUINEE, GUINEE CONAKRY, GUINEA, COTE D IVOIRE, IVORY COAST,
    CAMEROUN, CAMEROON, MADAGASCAR, COMORES, DJIBOUTI, BENIN, TOGO, BURKINA FASO, BURKINA, NIGER, GABON,
    CONGO, RDC, TCHAD, CENTRAFRIQUE, HAITI, REUNION, LA REUNION, MARTINIQUE, GUADELOUPE, GUYANE,
    MAYOTTE, NOUVELLE CALEDONIE, POLYNESIE, MAROC, MA, MOROCCO, المغرب, ALGERIE, ALGERIA, DZ, الجزائر,
    TUNISIE, TUNISIA, TN, تونس, MAURITANIE, MAURITANIA, موريتانيا`,
  ar: `
    EGYPTE, EGYPT, مصر, QATAR, قطر, ARABIE SAOUDITE, SAUDI ARABIA, KSA, السعودية, المملكة العربية
    السعودية, EMIRATS ARABES UNIS, EMIRATS, UAE, UNITED ARAB EMIRATES, EAU, الإمارات, KOWEIT, KUWAIT,
    الكويت, BAHREIN, BAHRAIN, البحرين, OMAN, عمان, JORDANIE, JORDAN, الأردن, LIBAN, LEBANON, لبنان,
    SYRIE, SYRIA, سوريا, IRAK, IRAQ, العراق, YEMEN, اليمن, LIBYE, LIBYA, ليبيا, SOUDAN, SUDAN, السودان,
    PALESTINE, فلسطين`,
  ru: `
    RUSSIE, RUSSIA, РОССИЯ, FEDERATION DE RUSSIE, RUSSIAN FEDERATION, РОССИЙСКАЯ ФЕДЕРАЦИЯ, BIELORUSSIE,
    BELARUS`,
  es: `
    ESPAGNE, SPAIN, ESPANA, MEXIQUE, MEXICO, ARGENTINE, ARGENTINA, COLOMBIE, COLOMBIA, CHILI, CHILE,
    PEROU, PERU, VENEZUELA, EQUATEUR, ECUADOR, BOLIVIE, BOLIVIA, URUGUAY, PARAGUAY, CUBA, REPUBLIQUE
    DOMINICAINE, DOMINICAN REPUBLIC, GUATEMALA, HONDURAS, SALVADOR, EL SALVADOR, NICARAGUA, COSTA RICA,
    PANAMA, PORTO RICO, PUERTO RICO`,
  en: `
    USA, US, U.S.A., UNITED STATES, UNITED STATES OF AMERICA, ETATS-UNIS, AMERICA, AMERIQUE, UK, UNITED
    KINGDOM, ROYAUME-UNI, ENGLAND, ANGLETERRE, AUSTRALIA, AUSTRALIE, NEW ZEALAND, NOUVELLE-ZELANDE,
    IRELAND, IRLANDE`,
};

/** British, Irish and Australian zones are missing on purpose: those countries count by name only. */
const FUSEAUX: Record<Langue, string> = {
  en: `
    America/New_York, America/Detroit, America/Chicago, America/Denver, America/Phoenix,
    America/Los_Angeles, America/Anchorage, America/Adak, Pacific/Honolulu,
    America/Indiana/Indianapolis, America/Indianapolis, America/Kentucky/Louisville, America/Boise,
    America/Juneau`,
  ru: `
    Europe/Moscow, Europe/Kaliningrad, Europe/Samara, Asia/Yekaterinburg, Asia/Novosibirsk,
    Asia/Krasnoyarsk, Asia/Irkutsk, Asia/Vladivostok`,
  fr: `
    Europe/Paris, Europe/Brussels, Europe/Luxembourg, Europe/Zurich, Europe/Monaco, Africa/Casablanca,
    Africa/Algiers, Africa/Tunis, Africa/Nouakchott, Africa/Dakar, Africa/Bamako, Africa/Conakry,
    Africa/Abidjan, Africa/Douala, Africa/Libreville, Africa/Niamey, Africa/Ouagadougou, Africa/Lome,
    Africa/Porto-Novo, Africa/Ndjamena, Africa/Kinshasa, Africa/Brazzaville, Indian/Reunion,
    Indian/Mayotte, Indian/Comoro, Indian/Antananarivo, America/Martinique, America/Guadeloupe,
    America/Cayenne, America/Port-au-Prince, Pacific/Noumea, Pacific/Tahiti`,
  ar: `
    Africa/Cairo, Asia/Qatar, Asia/Riyadh, Asia/Dubai, Asia/Kuwait, Asia/Bahrain, Asia/Muscat,
    Asia/Amman, Asia/Beirut, Asia/Damascus, Asia/Baghdad, Asia/Aden, Africa/Tripoli, Africa/Khartoum,
    Asia/Gaza, Asia/Hebron`,
  es: `
    Europe/Madrid, Atlantic/Canary, America/Mexico_City, America/Argentina/Buenos_Aires,
    America/Buenos_Aires, America/Bogota, America/Santiago, America/Lima, America/Caracas`,
};

function parValeur(listes: Record<Langue, string>, cle: (valeur: string) => string): Map<string, Langue> {
  return new Map(
    Object.entries(listes).flatMap(([langue, liste]) =>
      liste.split(',').map((valeur): [string, Langue] => [cle(valeur), langue as Langue]),
    ),
  );
}

const LANGUE_PAR_PAYS = parValeur(PAYS, normaliserPays);
const LANGUE_PAR_FUSEAU = parValeur(FUSEAUX, (fuseau) => fuseau.trim());

/** Accents, case, hyphens and apostrophes of a country's name make no difference. */
export function normaliserPays(country: string | null | undefined): string {
  return (country ?? '')
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .toUpperCase()
    .replace(/[.'’\-_,\s]+/g, ' ')
    .trim();
}

/** The languages of the account and of its e-mails, which are never Arabic; null without country and known zone. */
export function langueDuPays(profil: ProfilLangue): { compte: Langue; courriel: Exclude<Langue, 'ar'> } | null {
  const pays = normaliserPays(profil.country);
  const compte =
    LANGUE_PAR_PAYS.get(pays) ?? LANGUE_PAR_FUSEAU.get((profil.timezone ?? '').trim()) ?? (pays ? 'en' : null);
  return compte && { compte, courriel: compte === 'ar' ? 'en' : compte };
}

function langueChoisie(profil: ProfilLangue): Langue | null {
  const choix = (profil.preferred_lang ?? '').toLowerCase().trim();
  return estLangue(choix) ? choix : null;
}

/** The language of the interface: the one the user chose, else the one of the country. */
export function langueDuCompte(profil: ProfilLangue): Langue {
  return langueChoisie(profil) ?? langueDuPays(profil)?.compte ?? 'fr';
}

// --- No screen calls these yet

/** The language of e-mails: here the country comes before the user's choice. */
export function resolveEmailLang(profil: ProfilLangue): Exclude<Langue, 'ar'> {
  const choix = langueChoisie(profil);
  return langueDuPays(profil)?.courriel ?? (choix === 'ar' || choix === null ? 'fr' : choix);
}

/** The language of texts that exist in four languages only. */
export function readingLangOf(profil: ProfilLangue): LangueDonnees {
  return langueDonnees(langueDuCompte(profil));
}
