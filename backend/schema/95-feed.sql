-- The tables whose changes reach the apps that may read the row.
alter publication supabase_realtime add table
  book_assignments, book_homework_submissions, book_homeworks, books, corrected_exams, course_reports, courses,
  daily_tracking, library_folders, payments, prayer_change_requests, profiles, rattrapage_requests, salary_periods,
  session_pause_requests, session_slot_change_requests, session_stop_requests, session_students, sessions,
  student_evaluations, subscription_change_requests, subscriptions, support_messages, support_threads,
  teacher_absence_requests, teacher_loans, teacher_salary_adjustments, teacher_salary_payments, teacher_salary_snapshots;
