import { useState } from 'react';
import { trueNow } from '../../core/time/true-time';
import { ConfirmedLesson, LockedLesson } from './closed-lesson';
import { ConfirmationForm } from './confirmation-form';
import type { ValidationProps } from './use-confirmation';
import { estConfirme, estVerrouille } from './validation-rules';

/** Says what became of a past lesson. Whether there is still time for it is judged once, at opening. */
export function CourseValidationModal(props: ValidationProps) {
  const { course, actorRole, onClose } = props;
  const [ouverture] = useState(trueNow);
  if (estConfirme(course)) return <ConfirmedLesson cours={course} fermer={onClose} />;
  if (estVerrouille(course, actorRole, ouverture)) return <LockedLesson cours={course} fermer={onClose} />;
  return <ConfirmationForm {...props} ouverture={ouverture} />;
}
