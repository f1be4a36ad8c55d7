/*
 * Holds the cast of the demo and turns it into sign-in accounts and database rows. One table of
 * people feeds both, and its keys do the linking: an id is worked out from the key, so an account,
 * a profile, a family tie and a teacher's hours meet on the same value. This rests on `demoId`
 * giving the same id for the same text. Renaming a key therefore changes that person's id wherever
 * it is used, while changing an email decides whether the person gets an account.
 */
import { demoId, type Rows } from './rows';
import type { Times } from './times';

/** The accounts that a visitor can sign in with; each has the password of the setting `demoPassword`. */
export const DEMO_ACCOUNTS = [
  { email: 'eleve@nuvrel.test', who: 'Adam, a child with a lesson about to start' },
  { email: 'adulte@nuvrel.test', who: 'Sarah, an adult who reads English' },
  { email: 'parent@nuvrel.test', who: 'Nadia, mother of Adam and Lina' },
  {
    email: 'parent.eleve@nuvrel.test',
    who: 'Youssef, a father who studies too; his son has a placement test to hand in',
  },
  { email: 'nouvelle@nuvrel.test', who: 'Hafsa, new, with a placement test to hand in' },
  { email: 'nouveau@nuvrel.test', who: 'Idris, new, who has to choose his lesson times again' },
  { email: 'dette@nuvrel.test', who: 'Karim, who owes a debt; he has invoices in every state' },
  {
    email: 'abonnee@nuvrel.test',
    who: 'Inès, who pays her sessions by card, each in another way, and tells the office what she thinks',
  },
  { email: 'securite@nuvrel.test', who: 'Safiya, whose sign-in asks for a code' },
  { email: 'prof@nuvrel.test', who: 'Ahmad, teacher (Arabic)' },
  { email: 'prof2@nuvrel.test', who: 'Mariam, teacher (Arabic)' },
  { email: 'prof.nuit@nuvrel.test', who: 'Yahya, teacher in New York, who works over midnight (Arabic)' },
  { email: 'agent@nuvrel.test', who: 'Salma, the sisters’ office' },
  { email: 'admin@nuvrel.test', who: 'Bilal, administrator' },
];

/**
 * What may be said about one person. The optional fields either fall back to a default in
 * `peopleRows` or are simply left out of the profile.
 */
interface Person {
  first_name: string;
  last_name: string;
  gender: 'male' | 'female';
  role: string;
  /**
   * Also the link to `DEMO_ACCOUNTS`: a person gets an account only if this address is listed
   * there.
   */
  email: string;
  preferred_lang?: string;
  /**
   * Fills two columns of the profile, country and nationality; without it both become FRANCE.
   */
  country?: string;
  /**
   * Has no default: a person without it gets a profile row that lacks the key altogether.
   */
  timezone?: string;
  /**
   * Needed beside `role`, which holds a single value: Youssef is a parent and studies as well.
   */
  also_student?: boolean;
  /**
   * The values used here, -1, 1 to 4 and 13, are all among the `LEVELS` of programme.ts, which has
   * no 0.
   */
  program_level?: number;
}

/** Children without an address of their own get one from the office; nobody signs in with it. */
export const PEOPLE = {
  adam: {
    first_name: 'Adam',
    last_name: 'Benali',
    gender: 'male',
    role: 'student',
    email: 'eleve@nuvrel.test',
    program_level: 2,
  },
  lina: {
    first_name: 'Lina',
    last_name: 'Benali',
    gender: 'female',
    role: 'student',
    email: 'lina.benali@sans-adresse.test',
    program_level: 1,
  },
  nadia: { first_name: 'Nadia', last_name: 'Benali', gender: 'female', role: 'parent', email: 'parent@nuvrel.test' },
  sarah: {
    first_name: 'Sarah',
    last_name: 'Collins',
    gender: 'female',
    role: 'student',
    email: 'adulte@nuvrel.test',
    preferred_lang: 'en',
    country: 'ROYAUME-UNI',
    timezone: 'Europe/London',
    program_level: 4,
  },
  youssef: {
    first_name: 'Youssef',
    last_name: 'Amrani',
    gender: 'male',
    role: 'parent',
    email: 'parent.eleve@nuvrel.test',
    also_student: true,
    program_level: 3,
  },
  ilyes: {
    first_name: 'Ilyes',
    last_name: 'Amrani',
    gender: 'male',
    role: 'student',
    email: 'ilyes.amrani@sans-adresse.test',
  },
  rayan: {
    first_name: 'Rayan',
    last_name: 'Cherif',
    gender: 'male',
    role: 'student',
    email: 'rayan.cherif@exemple.test',
    program_level: -1,
  },
  omar: {
    first_name: 'Omar',
    last_name: 'Diallo',
    gender: 'male',
    role: 'student',
    email: 'omar.diallo@exemple.test',
    program_level: 13,
  },
  ahmad: {
    first_name: 'Ahmad',
    last_name: 'Mansour',
    gender: 'male',
    role: 'teacher',
    email: 'prof@nuvrel.test',
    preferred_lang: 'ar',
    country: 'ÉGYPTE',
    timezone: 'Africa/Cairo',
  },
  mariam: {
    first_name: 'Mariam',
    last_name: 'Hassan',
    gender: 'female',
    role: 'teacher',
    email: 'prof2@nuvrel.test',
    preferred_lang: 'ar',
    country: 'ÉGYPTE',
    timezone: 'Africa/Cairo',
  },
  salma: {
    first_name: 'Salma',
    last_name: 'Idrissi',
    gender: 'female',
    role: 'agent_female',
    email: 'agent@nuvrel.test',
  },
  bilal: { first_name: 'Bilal', last_name: 'Rahmani', gender: 'male', role: 'admin', email: 'admin@nuvrel.test' },
  hafsa: { first_name: 'Hafsa', last_name: 'Lopez', gender: 'female', role: 'student', email: 'nouvelle@nuvrel.test' },
  idris: { first_name: 'Idris', last_name: 'Keita', gender: 'male', role: 'student', email: 'nouveau@nuvrel.test' },
  karim: { first_name: 'Karim', last_name: 'Haddad', gender: 'male', role: 'student', email: 'dette@nuvrel.test' },
  ines: { first_name: 'Inès', last_name: 'Moreau', gender: 'female', role: 'student', email: 'abonnee@nuvrel.test' },
  hamza: {
    first_name: 'Hamza',
    last_name: 'Farouk',
    gender: 'male',
    role: 'teacher',
    email: 'hamza.farouk@exemple.test',
    preferred_lang: 'ar',
    country: 'ÉGYPTE',
    timezone: 'Africa/Cairo',
  },
  safiya: {
    first_name: 'Safiya',
    last_name: 'Nasri',
    gender: 'female',
    role: 'student',
    email: 'securite@nuvrel.test',
  },
  yahya: {
    first_name: 'Yahya',
    last_name: 'Saleh',
    gender: 'male',
    role: 'teacher',
    email: 'prof.nuit@nuvrel.test',
    preferred_lang: 'ar',
    country: 'US',
    timezone: 'America/New_York',
  },
} satisfies Record<string, Person>;

/**
 * The exact keys of `PEOPLE`, so a misspelt name fails to compile. This works because the table is
 * checked with `satisfies`; annotated as a `Record<string, Person>` it would make this plain
 * `string`.
 */
export type Name = keyof typeof PEOPLE;

/**
 * Same id as `demoId(name)` in the profiles and accounts below, but limited to names that exist.
 */
export const person = (name: Name) => demoId(name);
/**
 * Takes the key, not the first name: `ines` gives "Inès Moreau".
 */
export const fullName = (name: Name) => `${PEOPLE[name].first_name} ${PEOPLE[name].last_name}`;

/**
 * Keeps those whose email is listed in `DEMO_ACCOUNTS`, which is 14 of the 19 people; Lina, for
 * example, has a profile but no account. The comparison is exact, so an address that differs by
 * one letter or by case drops the account without an error.
 */
export const accounts = Object.entries<Person>(PEOPLE)
  .map(([name, { email, first_name, last_name, role }]) => ({
    id: demoId(name),
    email,
    metadata: { first_name, last_name, role },
  }))
  .filter(({ email }) => DEMO_ACCOUNTS.some((account) => account.email === email));

export function peopleRows(times: Times): Rows {
  const prayer = (time: string) => ({ time, duration: 15 });
  // One object shared by both teacher rows, so changing it through one row would change the other.
  const prayer_times = {
    fajr: prayer('05:30'),
    dhor: prayer('12:15'),
    asr: prayer('15:15'),
    maghreb: prayer('17:20'),
    icha: prayer('18:50'),
  };
  // In a profile the defaults come before `...data` and the computed fields after it, so a person
  // can override the language but not the id or status. The place in `PEOPLE` sets phone, file
  // number and creation day: Adam, at 0, gets 1200 and day -400, and Yahya, at 18, gets 1218 and
  // day -40. Inserting someone in the middle shifts everyone after. `ijaza` comes in two shapes,
  // an object and a bare list. The availability takes two teachers times six days, twelve rows,
  // with day 5 left out.
  return {
    profiles: Object.entries<Person>(PEOPLE).map(([name, data], i) => ({
      preferred_lang: 'fr',
      country: 'FRANCE',
      also_student: false,
      ...data,
      id: demoId(name),
      status: 'active',
      phone: `+33 6 39 98 10 ${10 + i}`,
      nationality: data.country ?? 'FRANCE',
      dossier_no: 1200 + i,
      created_at: times.at(-400 + i * 20, 10),
    })),
    parent_children: [
      { parent_id: person('nadia'), child_id: person('adam'), relationship: 'mère', is_primary: true },
      { parent_id: person('nadia'), child_id: person('lina'), relationship: 'mère', is_primary: true },
      { parent_id: person('youssef'), child_id: person('ilyes'), relationship: 'père', is_primary: true },
    ],
    parent_add_requests: [
      {
        id: demoId('ajout de Safa'),
        parent_id: person('nadia'),
        first_name: 'Safa',
        last_name: 'Benali',
        gender: 'female',
        birth_date: times.day(-6 * 365),
        status: 'pending',
        created_at: times.at(-1, 20),
      },
    ],
    teachers: [
      {
        id: person('ahmad'),
        subjects: ['Coran', 'Tajwîd', 'Langue arabe'],
        ijaza: { riwayat: ['hafs_asim', 'warsh_nafi'], note: 'Ijaza du cheikh Mahmoud Saleh, Le Caire' },
        home_country: 'ÉGYPTE',
        prayer_times,
        status: 'active',
      },
      {
        id: person('mariam'),
        subjects: ['Coran', 'Langue arabe'],
        ijaza: ['hafs_asim'],
        home_country: 'ÉGYPTE',
        prayer_times,
        status: 'active',
      },
    ],
    teacher_availability: (['ahmad', 'mariam'] as const).flatMap((name) =>
      [0, 1, 2, 3, 4, 6].map((dow) => ({
        id: demoId(`disponibilité ${name} ${dow}`),
        teacher_id: person(name),
        day_of_week: dow,
        start_hour: 8,
        start_min: 0,
        end_hour: 21,
        end_min: 30,
        is_unavailable: false,
      })),
    ),
  };
}
