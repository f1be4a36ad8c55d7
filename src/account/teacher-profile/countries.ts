/**
 * Holds a fixed table of countries and looks one up by its two-letter code. Each row is built by a
 * small helper from a code, a French name and a time zone, and the table is typed read-only
 * because every caller shares the same objects. The lookup hands out the row itself, not a copy,
 * so a caller must not change what it receives.
 */
export interface Country {
  /** ISO 3166, two letters */
  code: string;
  /** French, in plain letters. */
  name: string;
  /** The country's reference zone. */
  timezone: string;
  /**
   * Holds the same two letters as the code, not a picture or an emoji.
   */
  flag: string;
}

/**
 * Writes the code once and uses it for the flag as well: the row for 'EG' gets code 'EG' and flag
 * 'EG'. The zone is an IANA name, and a country with several zones still gets just one, as the
 * United States does with 'America/New_York'.
 */
const pays = (code: string, name: string, timezone: string): Country => ({ code, name, timezone, flag: code });

/** By region: North Africa, the Middle East, Europe, the Americas, Asia, West and East Africa, Oceania. */
export const COUNTRIES: readonly Country[] = [
  pays('MA', 'Maroc', 'Africa/Casablanca'),
  pays('DZ', 'Algerie', 'Africa/Algiers'),
  pays('TN', 'Tunisie', 'Africa/Tunis'),
  pays('LY', 'Libye', 'Africa/Tripoli'),
  pays('EG', 'Egypte', 'Africa/Cairo'),
  pays('SD', 'Soudan', 'Africa/Khartoum'),
  pays('MR', 'Mauritanie', 'Africa/Nouakchott'),
  pays('SA', 'Arabie Saoudite', 'Asia/Riyadh'),
  pays('AE', 'Emirats arabes unis', 'Asia/Dubai'),
  pays('QA', 'Qatar', 'Asia/Qatar'),
  pays('KW', 'Koweit', 'Asia/Kuwait'),
  pays('BH', 'Bahrein', 'Asia/Bahrain'),
  pays('OM', 'Oman', 'Asia/Muscat'),
  pays('YE', 'Yemen', 'Asia/Aden'),
  pays('JO', 'Jordanie', 'Asia/Amman'),
  pays('LB', 'Liban', 'Asia/Beirut'),
  pays('SY', 'Syrie', 'Asia/Damascus'),
  pays('IQ', 'Irak', 'Asia/Baghdad'),
  pays('PS', 'Palestine', 'Asia/Gaza'),
  pays('TR', 'Turquie', 'Europe/Istanbul'),
  pays('FR', 'France', 'Europe/Paris'),
  pays('BE', 'Belgique', 'Europe/Brussels'),
  pays('CH', 'Suisse', 'Europe/Zurich'),
  pays('ES', 'Espagne', 'Europe/Madrid'),
  pays('IT', 'Italie', 'Europe/Rome'),
  pays('DE', 'Allemagne', 'Europe/Berlin'),
  pays('NL', 'Pays-Bas', 'Europe/Amsterdam'),
  pays('GB', 'Royaume-Uni', 'Europe/London'),
  pays('IE', 'Irlande', 'Europe/Dublin'),
  pays('PT', 'Portugal', 'Europe/Lisbon'),
  pays('SE', 'Suede', 'Europe/Stockholm'),
  pays('NO', 'Norvege', 'Europe/Oslo'),
  pays('DK', 'Danemark', 'Europe/Copenhagen'),
  pays('FI', 'Finlande', 'Europe/Helsinki'),
  pays('PL', 'Pologne', 'Europe/Warsaw'),
  pays('US', 'Etats-Unis', 'America/New_York'),
  pays('CA', 'Canada', 'America/Toronto'),
  pays('MX', 'Mexique', 'America/Mexico_City'),
  pays('PK', 'Pakistan', 'Asia/Karachi'),
  pays('IN', 'Inde', 'Asia/Kolkata'),
  pays('BD', 'Bangladesh', 'Asia/Dhaka'),
  pays('ID', 'Indonesie', 'Asia/Jakarta'),
  pays('MY', 'Malaisie', 'Asia/Kuala_Lumpur'),
  pays('SG', 'Singapour', 'Asia/Singapore'),
  pays('JP', 'Japon', 'Asia/Tokyo'),
  pays('CN', 'Chine', 'Asia/Shanghai'),
  pays('SN', 'Senegal', 'Africa/Dakar'),
  pays('CI', 'Cote d Ivoire', 'Africa/Abidjan'),
  pays('ML', 'Mali', 'Africa/Bamako'),
  pays('BF', 'Burkina Faso', 'Africa/Ouagadougou'),
  pays('NG', 'Nigeria', 'Africa/Lagos'),
  pays('GN', 'Guinee', 'Africa/Conakry'),
  pays('CM', 'Cameroun', 'Africa/Douala'),
  pays('DJ', 'Djibouti', 'Africa/Djibouti'),
  pays('SO', 'Somalie', 'Africa/Mogadishu'),
  pays('KM', 'Comores', 'Indian/Comoro'),
  pays('AU', 'Australie', 'Australia/Sydney'),
  pays('NZ', 'Nouvelle-Zelande', 'Pacific/Auckland'),
];

/**
 * Compares the code exactly, without trimming or changing case, so 'EG' finds Egypt and 'eg' finds
 * nothing. Null, undefined and the empty string need no check of their own: no row has such a
 * code, and the result is undefined as for an unknown one.
 */
export function getCountry(code: string | null | undefined): Country | undefined {
  return COUNTRIES.find((country) => country.code === code);
}
