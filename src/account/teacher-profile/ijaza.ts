/**
 * Turns the stored form of a teacher's licence into one shape and names its recitations for
 * display. parseIjaza accepts several stored forms and gives null when nothing usable is left;
 * hasIjaza then tells whether there are recitations to show, and riwayaLabel names each key in
 * Arabic or in Latin letters.
 */
export interface Ijaza {
  /** Keys of recitations, in the order of the licence. */
  riwayat: string[];
  /**
   * Null when the stored note is absent or blank, and for the plain list form, which has no place
   * for one.
   */
  note: string | null;
}

/** The recitations by their keys; another key is shown as it is written. */
const IJAZA_RECITATIONS: Record<string, readonly [latin: string, arabe: string]> = {
  hafs_asim: ['Ḥafṣ ʿan ʿĀṣim', 'حفص عن عاصم'],
  shuba_asim: ['Shuʿba ʿan ʿĀṣim', 'شعبة عن عاصم'],
  warsh_nafi: ['Warsh ʿan Nāfiʿ', 'ورش عن نافع'],
  qalun_nafi: ['Qālūn ʿan Nāfiʿ', 'قالون عن نافع'],
  duri_abu_amr: ['Al-Dūrī ʿan Abī ʿAmr', 'الدوري عن أبي عمرو'],
  susi_abu_amr: ['Al-Sūsī ʿan Abī ʿAmr', 'السوسي عن أبي عمرو'],
  bazzi_ibn_kathir: ['Al-Bazzī ʿan Ibn Kathīr', 'البزي عن ابن كثير'],
  qunbul_ibn_kathir: ['Qunbul ʿan Ibn Kathīr', 'قنبل عن ابن كثير'],
  hisham_ibn_amir: ['Hishām ʿan Ibn ʿĀmir', 'هشام عن ابن عامر'],
  ibn_dhakwan_ibn_amir: ['Ibn Dhakwān ʿan Ibn ʿĀmir', 'ابن ذكوان عن ابن عامر'],
  khalaf_hamza: ['Khalaf ʿan Ḥamza', 'خلف عن حمزة'],
  khallad_hamza: ['Khallād ʿan Ḥamza', 'خلاد عن حمزة'],
  duri_kisai: ['Al-Dūrī ʿan al-Kisāʾī', 'الدوري عن الكسائي'],
  abul_harith_kisai: ['Abū al-Ḥārith ʿan al-Kisāʾī', 'أبو الحارث عن الكسائي'],
  ibn_wardan_abu_jafar: ['Ibn Wardān ʿan Abī Jaʿfar', 'ابن وردان عن أبي جعفر'],
  ibn_jammaz_abu_jafar: ['Ibn Jammāz ʿan Abī Jaʿfar', 'ابن جماز عن أبي جعفر'],
  ruways_yaqub: ['Ruways ʿan Yaʿqūb', 'رويس عن يعقوب'],
  rawh_yaqub: ['Rawḥ ʿan Yaʿqūb', 'روح عن يعقوب'],
  ishaq_khalaf: ['Isḥāq ʿan Khalaf al-ʿĀshir', 'إسحاق عن خلف العاشر'],
  idris_khalaf: ['Idrīs ʿan Khalaf al-ʿĀshir', 'إدريس عن خلف العاشر'],
  qiraat_sab: ['Al-Qirāʾāt al-Sabʿ', 'القراءات السبع'],
  qiraat_ashr: ['Al-Qirāʾāt al-ʿAshr', 'القراءات العشر'],
};

/**
 * Refuses blank strings and values that are not strings, and narrows the type so that filter gives
 * a string array.
 */
const filled = (value: unknown): value is string => typeof value === 'string' && value.trim() !== '';

/** The office stores an object or a plain list of keys, as JSON or as its text; null when it says nothing. */
export function parseIjaza(value: unknown): Ijaza | null {
  // Text is decoded first and then goes through the same checks as a value that was already JSON.
  if (typeof value === 'string') {
    try {
      value = JSON.parse(value) as unknown;
    } catch {
      // Text that is not JSON, the empty string included, counts as no licence instead of
      // throwing.
      return null;
    }
  }
  if (Array.isArray(value)) {
    const riwayat = value.filter(filled);
    return riwayat.length > 0 ? { riwayat, note: null } : null;
  }
  // Numbers and booleans end here; null needs its own test because its typeof is 'object'.
  if (typeof value !== 'object' || value === null) return null;
  const stored = value as { riwayat?: unknown; note?: unknown };
  // Anything but a list counts as an empty one, so a malformed entry does not lose the note.
  const riwayat = (Array.isArray(stored.riwayat) ? stored.riwayat : []).filter(filled).map((key) => key.trim());
  const note = filled(stored.note) ? stored.note.trim() : null;
  // Either part is enough: a note without recitations is kept here, although hasIjaza answers
  // false for it.
  return riwayat.length > 0 || note ? { riwayat, note } : null;
}

export function hasIjaza(ijaza: Ijaza | null): ijaza is Ijaza {
  return ijaza !== null && ijaza.riwayat.length > 0;
}

export function riwayaLabel(key: string, lang: string): string {
  // Only the table's own keys count. A stored key such as 'toString' would otherwise find an
  // inherited function instead of falling back to the key.
  const names = Object.hasOwn(IJAZA_RECITATIONS, key) ? IJAZA_RECITATIONS[key] : undefined;
  // 'ar' takes the Arabic name and any other language the Latin one, so 'hafs_asim' in French
  // gives 'Ḥafṣ ʿan ʿĀṣim'.
  return names?.[lang === 'ar' ? 1 : 0] ?? key;
}
