/** The five appreciations, in the order of the pickers. There are no Russian words for them. */
export const APPRECIATION_LEVELS = [
  { cle: 'excellent', fr: 'Excellent', en: 'Excellent', ar: 'ممتاز', es: 'Excelente' },
  { cle: 'very_good', fr: 'Très bien', en: 'Very good', ar: 'جيد جدا', es: 'Muy bien' },
  { cle: 'good', fr: 'Bien', en: 'Good', ar: 'جيد', es: 'Bien' },
  { cle: 'average', fr: 'Moyen', en: 'Average', ar: 'متوسط', es: 'Regular' },
  { cle: 'insufficient', fr: 'Insuffisant', en: 'Insufficient', ar: 'ضعيف', es: 'Insuficiente' },
] as const;
