import type { TextFormat } from './mark';

export const CORRECTION_COLORS = [
  { id: '#dc2626', label: 'Rouge' },
  { id: '#16a34a', label: 'Vert' },
  { id: '#2563eb', label: 'Bleu' },
  { id: '#f59e0b', label: 'Orange' },
  { id: '#111827', label: 'Noir' },
] as const;

/** Checks and crosses have their colours whatever is chosen. */
export const CHECK_COLOR = '#16a34a';
export const CROSS_COLOR = '#dc2626';

/** Widths of a stroke, as fractions of the page's width. */
export const STROKE_SCALES = [0.0012, 0.002, 0.0035, 0.0055, 0.009] as const;

export const ARABIC_FONT_STACK = "'Amiri', 'Noto Naskh Arabic', 'Segoe UI', Tahoma, sans-serif";
export const NASKH_FONT_STACK = "'Noto Naskh Arabic', 'Segoe UI', Tahoma, sans-serif";

export const TEXT_FONT_FAMILIES = [
  { id: "'Manrope', system-ui, sans-serif", label: 'Manrope' },
  { id: "'Georgia', 'Source Serif 4', serif", label: 'Georgia' },
  { id: NASKH_FONT_STACK, label: 'Naskh (عربي)' },
  { id: "'Amiri', 'Segoe UI', Tahoma, sans-serif", label: 'Amiri (عربي)' },
] as const;

export const TEXT_FONT_SIZES = [12, 14, 16, 18, 20, 24, 28, 32, 40] as const;

export const CORRECTION_STAMPS = [
  'بارك الله فيك',
  'أحسنت',
  'جيد جدا',
  'ممتاز',
  'راجع أكثر',
  'خطأ إملائي',
  'راجع القاعدة النحوية',
  'خطأ في التصريف',
  'تركيب جملة جيد',
  'انتبه للإعراب',
] as const;

export const ARABIC_DIACRITICS = [
  { glyph: '\u064e', label: 'فتحة' },
  { glyph: '\u0650', label: 'كسرة' },
  { glyph: '\u064f', label: 'ضمة' },
  { glyph: '\u0651', label: 'شدة' },
  { glyph: '\u0652', label: 'سكون' },
  { glyph: '\u064b', label: 'تنوين فتح' },
  { glyph: '\u064d', label: 'تنوين كسر' },
  { glyph: '\u064c', label: 'تنوين ضم' },
  { glyph: '•', label: 'نقطة' },
] as const;

/** The format with which the tool opens. `narrow`: the page area has less than 600 px, so that marks are made larger. */
export function startFormat(narrow: boolean): TextFormat {
  return {
    fontFamily: TEXT_FONT_FAMILIES[0].id,
    fontSize: narrow ? 32 : 16,
    fontWeight: 'bold',
    fontStyle: 'normal',
    underline: false,
  };
}
