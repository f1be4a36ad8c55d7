/*
 * Checks how a chosen language, a typed country and a time zone settle the languages of the
 * interface, the e-mails and the reading texts. A table runs the same profile through all three
 * functions, so each row shows where they part; a last test covers profiles that give no answer.
 */
import { describe, expect, it } from 'vitest';
import { langueDuCompte, langueDuPays, normaliserPays, readingLangOf, resolveEmailLang } from './account-language';

describe('the language of an account', () => {
  // In the first row ' EN ' is trimmed and lowered to 'en', which decides interface and reading,
  // while 'Maroc' still makes the e-mails French: there the country comes first.
  it.each([
    // preferred, country, zone → interface, e-mails, reading
    ['the choice, however it is written', ' EN ', 'Maroc', '', 'en', 'fr', 'en'],
    ['an unknown choice counts as none', 'de', 'Égypte', '', 'ar', 'en', 'ar'],
    ['Arabic is never an e-mail language', 'ar', '', '', 'ar', 'fr', 'ar'],
    ['Spanish is never a reading language', 'es', '', '', 'es', 'es', 'fr'],
    ['a Maghreb country reads French', null, 'المغرب', 'Africa/Cairo', 'fr', 'fr', 'fr'],
    ['accents and a typographic apostrophe', null, 'Côte d’Ivoire', '', 'fr', 'fr', 'fr'],
    ['full stops in a short name', null, 'U.S.A.', '', 'en', 'en', 'en'],
    ['hyphen and blanks', null, ' états-unis ', 'Europe/Paris', 'en', 'en', 'en'],
    ['a name of three words, in any case', null, 'Émirats  arabes unis', '', 'ar', 'en', 'ar'],
    ['Russian, typed in lower case', null, 'российская федерация', '', 'ru', 'ru', 'ru'],
    ['an unlisted country: the zone first', null, 'Germany', ' Europe/Paris', 'fr', 'fr', 'fr'],
    ['an unlisted country and zone', null, 'Germany', 'Europe/Berlin', 'en', 'en', 'en'],
    ['a code that no list holds', null, 'ES', 'Europe/Madrid', 'es', 'es', 'fr'],
    ['the zone alone', null, null, 'Asia/Dubai', 'ar', 'en', 'ar'],
    ['nothing known', undefined, undefined, undefined, 'fr', 'fr', 'fr'],
  ])('%s', (_cas, preferred_lang, country, timezone, compte, courriel, lecture) => {
    const profil = { preferred_lang, country, timezone };
    expect([langueDuCompte(profil), resolveEmailLang(profil), readingLangOf(profil)]).toEqual([
      compte,
      courriel,
      lecture,
    ]);
  });

  it('has no answer without a country or a known zone', () => {
    // The blank country normalises to '', so the 'en' kept for unlisted countries doesn't apply,
    // and London is not among the known zones.
    expect(langueDuPays({ country: ' ', timezone: 'Europe/London' })).toBeNull();
    expect(normaliserPays(' ... ')).toBe('');
  });
});
