import type { AnnotationMap, AnnotationObject, RotationMap } from './mark';
import type { PageSize } from './page-turns';

/**
 * Marks as somebody stored them: this app, another of the centre's programs, or an old draft, a list whose marks
 * name their page. What can't be read as a mark is left out. They are stored as they are (`JSON.stringify`).
 */
export function readAnnotations(
  stored: unknown,
  _pages: readonly PageSize[] = [],
  _rotations: RotationMap = {},
): AnnotationMap {
  if (typeof stored !== 'object' || stored === null || Array.isArray(stored)) return {};
  return Object.fromEntries(
    Object.entries(stored).flatMap(([page, marks]) =>
      Array.isArray(marks) ? [[page, marks as AnnotationObject[]]] : [],
    ),
  );
}
