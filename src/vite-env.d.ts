/**
 * Types the app's build settings: each is a string or missing, so even 'false' counts as true.
 */
interface ImportMetaEnv {
  readonly VITE_BACKEND_URL?: string;
  readonly VITE_BACKEND_PUBLIC_KEY?: string;
  readonly VITE_STAFF_SITE_URL?: string;
  readonly VITE_STUDENT_SITE_URL?: string;
  readonly VITE_MAIN_SITE_URL?: string;
  readonly VITE_OFFICE_EMAIL_BROTHERS?: string;
  readonly VITE_OFFICE_EMAIL_SISTERS?: string;
  readonly VITE_PUSH_ENABLED?: string;
}
