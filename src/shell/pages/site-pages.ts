/*
 * Turns a web path into the React component that shows it, loading the page's module on demand.
 * composantPageDuSite looks the path up in a table of import functions, has surDemande wrap the
 * one it finds, and keeps the result in a Map that lives as long as the module. Later calls for
 * that path get the stored component back. A path outside the table gives null, and estPageDuSite
 * answers the same question without loading anything.
 */
import type { ComponentType } from 'react';
import { surDemande } from '../../ui/on-demand';

/** The pages of the web site that the shell hosts, each with its screen, loaded when it is first shown. */
const pagesDuSite: Readonly<Record<string, () => Promise<{ default: ComponentType }>>> = {
  '/my-sessions': () => import('./my-sessions-route'),
  '/homework': () => import('../../homework/review/homework-review-page'),
  '/exams-to-send': () => import('../../homework/papers/exams-to-send-page'),
  '/my-students': () => import('../../tracking/students/teacher-students'),
  '/my-validations': () => import('../../tracking/validation/my-validations-page'),
  '/my-grades': () => import('../../programme/grades/my-grades-page'),
  '/teacher-library': () => import('../../programme/library/teacher-library-page'),
  '/my-attestations': () => import('../../programme/attestations/my-attestations-page'),
  '/eval-test': () => import('../../programme/placement/eval-test-page'),
  '/my-books': () => import('../../programme/books/my-books-page'),
  '/my-exams': () => import('../../homework/exams/my-exams-page'),
  '/my-files': () => import('../../homework/files/my-files-page'),
  '/my-homework': () => import('../../homework/hand-in/my-homework-page'),
  '/my-payments': () => import('../../payments/invoices/my-payments-page'),
  '/my-profile': () => import('../../account/profile/my-profile-page'),
  '/my-salary': () => import('../../teacher/salary/my-salary-page'),
  '/my-rattrapages': () => import('../../sessions/requests/student-requests-page'),
  '/support': () => import('../../support/students/student-support-page'),
  '/my-support': () => import('../../support/teachers/teacher-support-page'),
  '/my-ratings': () => import('../../support/ratings/my-ratings-page'),
  '/my-reports': () => import('../../support/reports/my-reports-page'),
  '/my-testimonial': () => import('../../support/testimonial/my-testimonial-page'),
  '/my-info-messages': () => import('../../support/messages/info-messages-page'),
  '/my-requests': () => teacherRequests('TeacherRequestsPage'),
  '/my-absence-request': () => teacherRequests('TeacherAbsenceRequestPage'),
  '/my-prayer-requests': () => teacherRequests('PrayerChangeRequestsPage'),
  '/parent-dashboard': () => import('../parents/parent-dashboard-page'),
};

/**
 * Three paths share one module whose pages are named exports, while the table promises a default
 * export. The chosen page is therefore handed on under that name.
 */
async function teacherRequests(page: 'TeacherRequestsPage' | 'TeacherAbsenceRequestPage' | 'PrayerChangeRequestsPage') {
  return { default: (await import('../../teacher/requests/teacher-requests-page'))[page] };
}

/**
 * Tests own keys, so a name that every object inherits, such as 'toString', isn't taken for a
 * page.
 */
export const estPageDuSite = (chemin: string) => Object.hasOwn(pagesDuSite, chemin);

/**
 * A component made anew at each render would be another type to React, which would unmount the
 * page and lose its state. Hence one per path.
 */
const composants = new Map<string, ComponentType>();

/** The screen of a path, the same at each call; null for a path that the shell doesn't host. */
export function composantPageDuSite(chemin: string): ComponentType | null {
  const charger = estPageDuSite(chemin) && pagesDuSite[chemin];
  if (!charger) return null;
  let composant = composants.get(chemin);
  if (!composant) {
    const ecran = surDemande(charger);
    // Runs once per path, when its component is made.
    void ecran.precharger(); // while the texts of the pages are on their way
    composants.set(chemin, (composant = ecran));
  }
  return composant;
}
