import { textPicker } from '../../l10n/langue';

/** In the order of the day. */
export const PRAYER_KEYS = ['fajr', 'dhor', 'asr', 'maghreb', 'icha'] as const;
export type PrayerKey = (typeof PRAYER_KEYS)[number];

/** A teacher's prayers, the same every day, on the Paris clock; the office keeps them. */
export type PrayerTimes = Partial<Record<PrayerKey, { time: string; duration?: number }>>;

export interface PrayerBlock {
  name: PrayerKey;
  /** Minutes since midnight. The end may lie beyond midnight. */
  startMin: number;
  endMin: number;
  /** As stored: "5:30", "13:00". */
  time: string;
  duration: number;
}

export const DEFAULT_PRAYER_DURATION = 30;

const parDefaut = (time: string) => ({ time, duration: DEFAULT_PRAYER_DURATION });

export const DEFAULT_PRAYER_TIMES: Readonly<Required<PrayerTimes>> = {
  fajr: parDefaut('05:30'),
  dhor: parDefaut('13:00'),
  asr: parDefaut('16:30'),
  maghreb: parDefaut('19:15'),
  icha: parDefaut('20:45'),
};

const NOMS: Record<'fr' | 'en' | 'ar', Record<PrayerKey, string>> = {
  fr: { fajr: 'Fajr', dhor: 'Dhor', asr: 'Asr', maghreb: 'Maghreb', icha: 'Icha' },
  en: { fajr: 'Fajr', dhor: 'Dhuhr', asr: 'Asr', maghreb: 'Maghrib', icha: 'Isha' },
  ar: { fajr: 'الفجر', dhor: 'الظهر', asr: 'العصر', maghreb: 'المغرب', icha: 'العشاء' },
};

export function prayerLabel(key: PrayerKey, lang: string): string {
  return textPicker(NOMS, lang)[key];
}

/** A time that can't be read leaves out its prayer only. */
export function prayerBlocks(schedule: unknown): PrayerBlock[] {
  const horaires = (schedule ?? {}) as Record<string, { time?: unknown; duration?: unknown } | null | undefined>;
  return PRAYER_KEYS.flatMap((name) => {
    const { time, duration: prevue } = horaires[name] ?? {};
    const lu = /^(\d{1,2}):(\d\d)$/.exec(String(time));
    if (!lu) return [];
    const startMin = Number(lu[1]) * 60 + Number(lu[2]);
    const duration = Number(prevue) || DEFAULT_PRAYER_DURATION;
    return { name, startMin, endMin: startMin + duration, time: lu[0], duration };
  });
}
