// 00-rules.sql aa4287d57daa
// 10-people.sql 9409e8c562d1
// 20-sessions.sql 90737dc199a5
// 30-programme.sql 6351941e340e
// 40-tracking.sql e640c4e9b467
// 50-homework.sql 1a16bb44ea8a
// 60-payments.sql 7f7f0038dc49
// 70-messages.sql f443eb8cf34c
// 80-teaching-staff.sql 3d13f01085ef
// 90-office.sql 5e8e10e91805
// 91-access.sql 125bb4a84cef
// 92-texts.sql 9fed679da87b
// 93-planning.sql ed4949af581d
// 94-stops.sql 5412cd5b5611
// 95-feed.sql 6766735773c0
// 96-exams.sql c8a90c34779d
// 96-homework.sql 04531c64ce93
// 96-ratings.sql 317f71fb6d70
// 96-salary.sql 5c161a446173
// 97-files.sql 4c4259717881
// 98-recovery-codes.sql dd952383c0fe
// 99-rights.sql afa6eaa66fe3

// Written by "npm run types" from backend/schema: change the SQL, not this file.
import type { Key, Table } from './database-parts';

/**
 * Gives the schema the shape that the Supabase client's type parameter reads: one `public` schema,
 * with tables and functions looked up by name. `Views` is a record without keys, so a view's name
 * doesn't compile here. All of this is gone at run time: the types check how code is written, not
 * the rows that really arrive.
 */
export interface Database {
  public: { Tables: Tables; Views: Record<never, never>; Functions: Functions };
}

/**
 * The names come from the keys of `Tables`, so a new table joins the union by itself and a
 * misspelt one stops the build wherever this type is asked for.
 */
export type TableName = keyof Tables;
/**
 * Bounds the names that `Given` accepts; as with tables, it follows the keys of `Functions`.
 */
export type FunctionName = keyof Functions;
/**
 * A row as a read of all its columns gives it: both column blocks of the table together, none
 * optional. `Row<'appareils_push'>` has `jeton`, `user_id` and `created_at`. A query that selects
 * fewer columns gives less than this type promises.
 */
export type Row<Name extends TableName> = Tables[Name]['Row'];
/**
 * What an insert must carry: the first block in full, the second as far as wanted.
 * `NewRow<'appareils_push'>` compiles with `jeton` and `user_id` alone, and doesn't without
 * either.
 */
export type NewRow<Name extends TableName> = Tables[Name]['Insert'];
/**
 * Every column is optional here, those of the first block too, so even `{}` compiles. Leaving a
 * column out and setting it to null differ: the first keeps what is stored, the second empties it,
 * and compiles for nullable columns alone.
 */
export type Changes<Name extends TableName> = Tables[Name]['Update'];
/** One row of what a function gives: the database can't say which of its columns are never empty. */
export type Given<Name extends FunctionName> = Functions[Name]['Returns'] extends (infer One)[] ? One : never;

/**
 * Each entry gives `Table` three things: the columns that a new row must have, those it may leave
 * out, and the foreign keys. "May leave out" isn't "may be null": an `id: string` in the second
 * block can be missing from an insert, yet is there in every full row. Columns typed `unknown`
 * must be narrowed before use, and dates and times are plain strings to the compiler.
 */
type Tables = {
  appareils_push: Table<
    {
      jeton: string;
      /**
       * The key's last argument is false, so one user may own several rows. An insert into the
       * table has to name the user, whereas `enregistrer_appareil_push` further down takes
       * `p_jeton` and no user.
       */
      user_id: string;
    },
    {
      created_at: string;
    },
    [
      Key<'appareils_push_user_id_fkey', ['user_id'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * Points at `attestations`, which points back through `request_id`. Both columns are nullable,
   * which breaks the circle: either row can be inserted first and the link set by a later update.
   */
  attestation_requests: Table<
    {
      student_id: string;
      /**
       * The same six values as `attestations.type`, so a request's type can be copied to the
       * attestation without a cast. If one list grew without the other, that copy would stop
       * compiling.
       */
      type: 'etudes' | 'niveau' | 'scolarite' | 'suivi_formation' | 'langue_arabe' | 'coran';
      language: 'fr' | 'ar' | 'en';
    },
    {
      id: string;
      motif: string | null;
      message: string | null;
      status: 'pending' | 'done' | 'rejected' | 'cancelled';
      /**
       * Null while no attestation is tied to the request. Read it with `status`: the types don't
       * bind the two, so 'done' doesn't prove to the compiler that an id is there.
       */
      attestation_id: string | null;
      reject_reason: string | null;
      handled_at: string | null;
      created_at: string;
    },
    [
      Key<'attestation_requests_attestation_id_fkey', ['attestation_id'], 'attestations', ['id'], false>,
      Key<'attestation_requests_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
    ]
  >;
  attestations: Table<
    {
      /**
       * Unlike `id`, the serial has to come with the insert: it stands in the first block.
       */
      serial: string;
      student_id: string;
      type: 'etudes' | 'niveau' | 'scolarite' | 'suivi_formation' | 'langue_arabe' | 'coran';
      language: 'fr' | 'ar' | 'en';
    },
    {
      id: string;
      share_token: string | null;
      doc_date: string | null;
      remarks: string | null;
      /**
       * `unknown` for this and for `snapshot`: their inner shape isn't described here, so code has
       * to check what it finds before reading a field from it.
       */
      options: unknown;
      snapshot: unknown;
      /**
       * Plain text, whereas a request's status is a fixed list. The compiler won't notice a
       * misspelt value here, neither in a write nor in a comparison.
       */
      status: string;
      created_by: string | null;
      created_at: string;
      validated_by: string | null;
      validated_at: string | null;
      request_id: string | null;
    },
    [
      Key<'attestations_created_by_fkey', ['created_by'], 'profiles', ['id'], false>,
      Key<'attestations_request_id_fkey', ['request_id'], 'attestation_requests', ['id'], false>,
      Key<'attestations_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
      Key<'attestations_validated_by_fkey', ['validated_by'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * An entry names what it is about by `entity_type` and `entity_id`, without a foreign key for
   * the latter. It can therefore speak of rows from different tables, but the row behind it can't
   * be embedded in a query, as the actor's profile can.
   */
  audit_log: Table<
    {
      action_type: string;
      entity_type: string;
    },
    {
      id: string;
      /**
       * Nullable, so an entry may have no profile behind it; code that shows the log must cope
       * without an actor's name.
       */
      actor_id: string | null;
      /**
       * Holds 'system' besides the six roles that `profiles.role` knows. A value from here
       * therefore doesn't fit a variable of the profile's role type until 'system' has been ruled
       * out.
       */
      actor_role: 'student' | 'parent' | 'teacher' | 'admin' | 'agent_male' | 'agent_female' | 'system' | null;
      entity_id: string | null;
      entity_label: string | null;
      details: unknown;
      created_at: string;
    },
    [
      Key<'audit_log_actor_id_fkey', ['actor_id'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * The second block is empty, so a new row and a stored row have the same shape: a course and a
   * student, both required. The fact is the row's existence; there is no flag to read.
   */
  avis_annules: Table<
    {
      course_id: string;
      student_id: string;
    },
    {
    },
    [
      Key<'avis_annules_course_id_fkey', ['course_id'], 'courses', ['id'], false>,
      Key<'avis_annules_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * Two of the foreign keys lead to `profiles`: the student's and the assigner's. A select that
   * embeds a profile must say which one it means, for instance by the name
   * `book_assignments_student_id_fkey`, because PostgREST refuses an ambiguous embedding. The same
   * holds for the other tables with several keys to one target.
   */
  book_assignments: Table<
    {
      book_id: string;
      student_id: string;
    },
    {
      id: string;
      assigned_by: string | null;
      assigned_at: string;
      /**
       * Not null, while `read_at` beside it is. The types don't tie them together, so an update
       * that marks the book read has to set both if both are to agree.
       */
      is_read: boolean;
      read_at: string | null;
      role: 'main' | 'complementary' | 'other' | null;
    },
    [
      Key<'book_assignments_assigned_by_fkey', ['assigned_by'], 'profiles', ['id'], false>,
      Key<'book_assignments_book_id_fkey', ['book_id'], 'books', ['id'], false>,
      Key<'book_assignments_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
    ]
  >;
  book_homework_submissions: Table<
    {
      homework_id: string;
      student_id: string;
    },
    {
      id: string;
      content: string | null;
      /**
       * One address here, a list in `attachment_urls`, and either may be null. A reader who looks
       * at one of them alone can miss files held in the other.
       */
      attachment_url: string | null;
      attachment_urls: string[] | null;
      submitted_at: string;
      reviewed_by: string | null;
      reviewed_at: string | null;
      reviewer_note: string | null;
      reviewer_attachment_url: string | null;
      /**
       * Three states: complete, incomplete, and null for a row without a verdict. Testing for
       * anything but 'complete' would put the last two together.
       */
      reception_status: 'complete' | 'incomplete' | null;
      reception_at: string | null;
      reception_by: string | null;
      read_at: string | null;
      read_by: string | null;
      /**
       * Nullable, and 0 is a number like any other: `if (score)` would treat a 0 as if no score
       * were there. Compare with null instead.
       */
      score: number | null;
      /**
       * Leads to a row of `student_evaluations`, which has a `score` of its own. These are two
       * separate columns, and the types don't promise that they hold the same number.
       */
      evaluation_id: string | null;
    },
    [
      Key<'book_homework_submissions_evaluation_id_fkey', ['evaluation_id'], 'student_evaluations', ['id'], false>,
      Key<'book_homework_submissions_homework_id_fkey', ['homework_id'], 'book_homeworks', ['id'], false>,
      Key<'book_homework_submissions_read_by_fkey', ['read_by'], 'profiles', ['id'], false>,
      Key<'book_homework_submissions_reception_by_fkey', ['reception_by'], 'profiles', ['id'], false>,
      Key<'book_homework_submissions_reviewed_by_fkey', ['reviewed_by'], 'profiles', ['id'], false>,
      Key<'book_homework_submissions_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * A title and a creator are enough for a new row. Book, course, teacher and student may each be
   * null, so every join from here has to allow for a missing partner.
   */
  book_homeworks: Table<
    {
      title: string;
      created_by: string;
    },
    {
      id: string;
      book_id: string | null;
      instructions: string | null;
      deadline: string | null;
      teacher_id: string | null;
      student_id: string | null;
      /**
       * Each end of the page range is nullable by itself. With `page_from` 12 and `page_to` null
       * there is a start without an end, so check both before counting pages; from 12 to 15, both
       * included, makes 15 - 12 + 1 = 4.
       */
      page_from: number | null;
      page_to: number | null;
      course_id: string | null;
      subject: string | null;
      course_at: string | null;
      kind: 'devoir' | 'examen' | null;
      attachments: unknown;
      exam_program: string | null;
      exam_level: string | null;
      /**
       * Says 'level_exam' where `student_evaluations.exam_part` says 'full'; the two halves are
       * spelt alike. Copying the value from one table to the other needs a step for that third
       * case, or it doesn't compile.
       */
      exam_part: 'first_half' | 'second_half' | 'level_exam' | null;
      created_at: string;
    },
    [
      Key<'book_homeworks_book_id_fkey', ['book_id'], 'books', ['id'], false>,
      Key<'book_homeworks_course_id_fkey', ['course_id'], 'courses', ['id'], false>,
      Key<'book_homeworks_created_by_fkey', ['created_by'], 'profiles', ['id'], false>,
      Key<'book_homeworks_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
      Key<'book_homeworks_teacher_id_fkey', ['teacher_id'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * A title alone makes a valid new row. The many columns that sort and place a book are nullable,
   * so a filter such as `level = x` silently passes over the books where that column is null.
   */
  books: Table<
    {
      title: string;
    },
    {
      id: string;
      description: string | null;
      category: string | null;
      level: string | null;
      kind: 'manual' | 'test' | null;
      cover_url: string | null;
      download_url: string | null;
      uploaded_by: string | null;
      created_at: string;
      updated_at: string;
      page_count: number | null;
      folder_id: string | null;
      /**
       * No foreign key is listed for this column, here or in `library_folders`, so an institute
       * can't be embedded through it.
       */
      institute_id: string | null;
      program_type: 'general' | 'avance' | 'enfant' | null;
      /**
       * The same five values as `program_levels.cursus`, under another column name. A comparison
       * between the two compiles as long as the lists share values.
       */
      collection: 'nuvrel' | 'medine' | 'riyad' | 'other' | 'lughati' | null;
      level_codes: string[] | null;
      /**
       * A fixed list for books, while `subject` in homework, sessions and corrected exams is free
       * text. Such a text must be checked against these six values before it can be stored here.
       */
      subject: 'nahw' | 'sarf' | 'balagha' | 'adab' | 'aroudh' | 'imla' | null;
      method: 'contemporary' | 'ancient' | 'reference' | null;
      /**
       * The same five values as `level_test_attempts.test_type`, but nullable here and required
       * there. To record an attempt from a book, rule out null first.
       */
      test_type: 'placement' | 'start_level' | 'mid_level' | 'final_level' | 'retake' | null;
      book_part: 'first_half' | 'second_half' | null;
      /**
       * May be null for a book, whereas in `level_test_attempts` the column of that name is a
       * number in every row, though an insert can leave it out.
       */
      attempt_no: number | null;
      doc_role: 'main' | 'rules' | 'explanation' | 'board' | 'daily_plan' | 'word_table' | 'complementary' | null;
      module_label: string | null;
      lesson_no: number | null;
      page_label: string | null;
      is_primary: boolean | null;
      translations: unknown;
    },
    [
      Key<'books_folder_id_fkey', ['folder_id'], 'library_folders', ['id'], false>,
      Key<'books_uploaded_by_fkey', ['uploaded_by'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * The key's last argument is true: no two rows name the same user. A second plain insert for
   * that user fails, so a renewal has to update the row that is there.
   */
  calendar_tokens: Table<
    {
      user_id: string;
    },
    {
      /**
       * Can be left out of an insert and is still a string in each full row. Read it back after
       * inserting instead of assuming a value.
       */
      token: string;
      updated_at: string | null;
    },
    [
      Key<'calendar_tokens_user_id_fkey', ['user_id'], 'profiles', ['id'], true>,
    ]
  >;
  /**
   * The student is the one thing a new row must have. Homework, submission and teacher are
   * nullable links, with `teacher_name` and `title` as text on the row itself for when there is
   * nothing to join.
   */
  corrected_exams: Table<
    {
      student_id: string;
    },
    {
      id: string;
      teacher_id: string | null;
      teacher_name: string | null;
      homework_id: string | null;
      submission_id: string | null;
      subject: string | null;
      title: string | null;
      exam_date: string | null;
      /**
       * Typed `unknown`, unlike `attachment_urls` of a submission, which is a list of strings.
       * Check that it is an array before looping over it.
       */
      photo_urls: unknown;
      teacher_note: string | null;
      sent_at: string;
      viewed_at: string | null;
    },
    [
      Key<'corrected_exams_homework_id_fkey', ['homework_id'], 'book_homeworks', ['id'], false>,
      Key<'corrected_exams_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
      Key<'corrected_exams_submission_id_fkey', ['submission_id'], 'book_homework_submissions', ['id'], false>,
      Key<'corrected_exams_teacher_id_fkey', ['teacher_id'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * Has no `id`: a draft is addressed by `kind` and `source_id`. Both are plain strings and
   * `source_id` carries no foreign key, so a filter on `source_id` alone leaves open which kind it
   * means.
   */
  correction_drafts: Table<
    {
      kind: string;
      source_id: string;
    },
    {
      annotations: unknown;
      rotations: unknown;
      updated_by: string | null;
      updated_at: string | null;
    },
    [
      Key<'correction_drafts_updated_by_fkey', ['updated_by'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * Teacher and student are required, the course is not: a board can exist outside any course.
   * Code that reaches boards through `course_id` misses those where it is null.
   */
  course_boards: Table<
    {
      teacher_id: string;
      student_id: string;
    },
    {
      id: string;
      course_id: string | null;
      course_date: string | null;
      title: string | null;
      entries: unknown;
      notes: string | null;
      /**
       * Null until a time of sending is stored, which makes it the test for whether the board went
       * out; the table has no status column.
       */
      sent_at: string | null;
      created_at: string;
      updated_at: string;
    },
    [
      Key<'course_boards_course_id_fkey', ['course_id'], 'courses', ['id'], false>,
      Key<'course_boards_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
      Key<'course_boards_teacher_id_fkey', ['teacher_id'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * Four marks must come with each new row; comment and teacher are optional.
   * `rpc_get_teacher_marks` gives the same four, there nullable. To the compiler the marks are
   * plain numbers: it knows no lowest or highest value.
   */
  course_ratings: Table<
    {
      course_id: string;
      student_id: string;
      punctuality: number;
      pedagogy: number;
      patience: number;
      connection: number;
    },
    {
      id: string;
      teacher_id: string | null;
      comment: string | null;
      created_at: string;
    },
    [
      Key<'course_ratings_course_id_fkey', ['course_id'], 'courses', ['id'], false>,
      Key<'course_ratings_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
      Key<'course_ratings_teacher_id_fkey', ['teacher_id'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * Type and status are fixed lists, and the status may be left out of an insert. The three
   * `handled_` columns are nullable one by one, so an update that closes a report has to name each
   * one it wants filled.
   */
  course_reports: Table<
    {
      course_id: string;
      student_id: string;
      type: 'teacher_absent' | 'teacher_late' | 'student_absence_advance';
    },
    {
      id: string;
      /**
       * Optional for each report type: the compiler accepts a 'teacher_late' without minutes and a
       * 'teacher_absent' with them.
       */
      late_minutes: number | null;
      comment: string | null;
      status: 'pending' | 'handled' | 'dismissed';
      handled_by: string | null;
      handled_at: string | null;
      handled_note: string | null;
      created_at: string;
    },
    [
      Key<'course_reports_course_id_fkey', ['course_id'], 'courses', ['id'], false>,
      Key<'course_reports_handled_by_fkey', ['handled_by'], 'profiles', ['id'], false>,
      Key<'course_reports_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
    ]
  >;
  course_student_absences: Table<
    {
      course_id: string;
      student_id: string;
      /**
       * Holds 'present' as well, so a row here is no proof of an absence. Whoever counts absences
       * has to filter on the status, not count rows.
       */
      status: 'present' | 'absent_justified' | 'absent_unjustified';
    },
    {
      id: string;
      reason: string | null;
      declared_by: string | null;
      created_at: string;
      updated_at: string;
    },
    [
      Key<'course_student_absences_course_id_fkey', ['course_id'], 'courses', ['id'], false>,
      Key<'course_student_absences_declared_by_fkey', ['declared_by'], 'profiles', ['id'], false>,
      Key<'course_student_absences_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * A date alone makes a valid course. There is no student column: the way to the learners goes
   * through `session_id`, then the session's own `student_id` or `session_students`. With
   * `session_id` null that way is closed.
   */
  courses: Table<
    {
      course_date: string;
    },
    {
      id: string;
      session_id: string | null;
      duration_min: number | null;
      /**
       * Two values speak of an absence without saying whose; `absence_kind` has 'teacher' and
       * 'student' for that. Code that reads the status alone can take a teacher's absence for a
       * student's.
       */
      status: 'scheduled' | 'done' | 'absent_unjustified' | 'absent_justified' | 'cancelled' | 'platform_issue' | 'reported' | 'paused' | 'rescheduled' | 'rattrapage';
      note: string | null;
      /**
       * Nullable, as is `original_duration`. `course_date` is the column that each course has, so
       * a query for a period belongs on that one.
       */
      original_date: string | null;
      original_duration: number | null;
      absence_kind: 'teacher' | 'student' | null;
      cancelled_counted: boolean | null;
      teacher_id: string | null;
      forced_overlap: boolean | null;
      payroll_excluded: boolean | null;
      suspended_at: string | null;
      /**
       * Ties a course to one request in `session_pause_requests`, so the courses cancelled for a
       * given pause can be picked out from those cancelled for another reason.
       */
      cancelled_for_pause_id: string | null;
      validation_unlocked_until: string | null;
      unlock_requested_at: string | null;
      unlock_requested_by: string | null;
      validated_at: string | null;
    },
    [
      Key<'courses_cancelled_for_pause_id_fkey', ['cancelled_for_pause_id'], 'session_pause_requests', ['id'], false>,
      Key<'courses_session_id_fkey', ['session_id'], 'sessions', ['id'], false>,
      Key<'courses_teacher_id_fkey', ['teacher_id'], 'profiles', ['id'], false>,
      Key<'courses_unlock_requested_by_fkey', ['unlock_requested_by'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * A new row needs the course and its author; student and template are nullable. Two of the keys
   * lead to `profiles`, so an embedded profile must name either the author's key or the student's.
   */
  daily_tracking: Table<
    {
      course_id: string;
      created_by: string;
    },
    {
      id: string;
      student_id: string | null;
      template_id: string | null;
      /**
       * The shape is `unknown` to the compiler, and `template_id` may be null. A reader can't
       * count on a template to explain the data and has to check each field.
       */
      data: unknown;
      created_at: string;
      updated_at: string;
      is_read: boolean;
      read_at: string | null;
    },
    [
      Key<'daily_tracking_course_id_fkey', ['course_id'], 'courses', ['id'], false>,
      Key<'daily_tracking_created_by_fkey', ['created_by'], 'profiles', ['id'], false>,
      Key<'daily_tracking_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
      Key<'daily_tracking_template_id_fkey', ['template_id'], 'tracking_templates', ['id'], false>,
    ]
  >;
  document_corrections: Table<
    {
      kind: 'homework' | 'exam';
      student_id: string;
      teacher_id: string;
    },
    {
      id: string;
      /**
       * The key leads to `book_homework_submissions` whichever `kind` the row has, 'exam'
       * included. That is stricter than `correction_drafts.source_id`, which has no key: an id
       * from elsewhere is refused here.
       */
      source_id: string | null;
      teacher_name: string | null;
      title: string | null;
      original_urls: unknown;
      page_count: number | null;
      annotations: unknown;
      corrected_url: string | null;
      note: string | null;
      submitted_at: string | null;
      corrected_at: string | null;
      sent_at: string | null;
      viewed_at: string | null;
      created_at: string;
    },
    [
      Key<'document_corrections_source_id_fkey', ['source_id'], 'book_homework_submissions', ['id'], false>,
      Key<'document_corrections_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
      Key<'document_corrections_teacher_id_fkey', ['teacher_id'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * One row for each forcing of a rule. `rpc_autoriser_forcage` answers with an `id` and a
   * `groupe`, and `rpc_forcage_termine` takes the `groupe` back together with the outcome.
   */
  forcages: Table<
    {
      /**
       * Refers to `regles_forcables.code`, not to an id, so the rule must be in that table before
       * a row here can name it.
       */
      regle: string;
      acteur: string;
    },
    {
      id: string;
      groupe: string;
      message: string | null;
      operation: string | null;
      entite_type: string | null;
      entite_id: string | null;
      entite_label: string | null;
      motif: string | null;
      created_at: string;
      termine_at: string | null;
      /**
       * Three states: true, false, and null for no outcome stored. `!ok` would count the rows
       * without an outcome as failed; compare with false instead.
       */
      ok: boolean | null;
      resultat: unknown;
      erreur: string | null;
    },
    [
      Key<'forcages_acteur_fkey', ['acteur'], 'profiles', ['id'], false>,
      Key<'forcages_regle_fkey', ['regle'], 'regles_forcables', ['code'], false>,
    ]
  >;
  /**
   * Reading is noted here and not in `info_messages`, because each recipient reads for himself:
   * one message with 30 recipients has up to 30 different `read_at` values.
   */
  info_message_recipients: Table<
    {
      message_id: string;
      user_id: string;
    },
    {
      id: string;
      read_at: string | null;
      created_at: string;
    },
    [
      Key<'info_message_recipients_message_id_fkey', ['message_id'], 'info_messages', ['id'], false>,
      Key<'info_message_recipients_user_id_fkey', ['user_id'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * The empty list means that the table has no foreign keys of its own. Its recipients are still
   * within reach, since `info_message_recipients` points here by `message_id`.
   */
  info_messages: Table<
    {
      title: string;
      body: string;
    },
    {
      id: string;
      sent_at: string | null;
      audience: string | null;
      lang: 'fr' | 'en' | 'ar' | 'ru' | null;
      image_url: string | null;
    },
    [
    ]
  >;
  /**
   * Has no `id`: a row is addressed by student and lesson together. An update that filters on one
   * of the two would touch several rows.
   */
  lesson_progress: Table<
    {
      student_id: string;
      lesson_id: string;
      /**
       * Stands in the first block, so the caller has to give the time; leaving it out doesn't
       * compile, unlike `created_at` elsewhere.
       */
      done_at: string;
    },
    {
      done_by: string | null;
      course_id: string | null;
    },
    [
      Key<'lesson_progress_course_id_fkey', ['course_id'], 'courses', ['id'], false>,
      Key<'lesson_progress_done_by_fkey', ['done_by'], 'profiles', ['id'], false>,
      Key<'lesson_progress_lesson_id_fkey', ['lesson_id'], 'level_lessons', ['id'], false>,
      Key<'lesson_progress_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
    ]
  >;
  level_lessons: Table<
    {
      program_type: 'general' | 'avance' | 'enfant';
      /**
       * Goes with `program_type`: a level is named by the pair, as in `program_levels`, where the
       * column is called `code`. No foreign key joins the two tables, so the match must be made by
       * comparing both columns.
       */
      level_code: string;
      title: string;
    },
    {
      id: string;
      position: number | null;
      title_fr: string | null;
    },
    [
    ]
  >;
  level_test_attempts: Table<
    {
      student_id: string;
      book_id: string;
      program_type: 'general' | 'avance' | 'enfant';
      level_code: string;
      test_type: 'placement' | 'start_level' | 'mid_level' | 'final_level' | 'retake';
      taken_at: string;
    },
    {
      id: string;
      attempt_no: number;
      score: number | null;
      /**
       * Kept apart from `score`, and each may be null without the other. Null is neither passed
       * nor failed, so `!passed` would count an attempt without a verdict as a failure.
       */
      passed: boolean | null;
      teacher_note: string | null;
      recorded_by: string | null;
      created_at: string;
    },
    [
      Key<'level_test_attempts_book_id_fkey', ['book_id'], 'books', ['id'], false>,
      Key<'level_test_attempts_recorded_by_fkey', ['recorded_by'], 'profiles', ['id'], false>,
      Key<'level_test_attempts_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
    ]
  >;
  library_folders: Table<
    {
      name: string;
    },
    {
      id: string;
      institute_id: string | null;
      /**
       * Points at another row of the same table, which makes the folders a tree. A null parent
       * marks the top, and a walk upwards ends there.
       */
      parent_id: string | null;
      position: number | null;
      created_at: string;
      created_by: string | null;
    },
    [
      Key<'library_folders_created_by_fkey', ['created_by'], 'profiles', ['id'], false>,
      Key<'library_folders_parent_id_fkey', ['parent_id'], 'library_folders', ['id'], false>,
    ]
  >;
  managed_subjects: Table<
    {
      key: string;
      /**
       * The one name that must be there; the other four languages are nullable. A screen in
       * another language can fall back on this one without a further check.
       */
      name_fr: string;
    },
    {
      id: string;
      name_en: string | null;
      name_ar: string | null;
      name_ru: string | null;
      name_es: string | null;
      duration_min: number | null;
      sort_order: number | null;
      is_active: boolean | null;
      created_at: string;
    },
    [
    ]
  >;
  /**
   * The recipient is required even when `scope` names a group, so each row belongs to one user.
   */
  notifications: Table<
    {
      user_id: string;
      category: string;
      title: string;
    },
    {
      id: string;
      severity: 'info' | 'success' | 'warning' | 'danger' | null;
      body: string | null;
      link: string | null;
      metadata: unknown;
      is_read: boolean;
      read_at: string | null;
      created_at: string;
      task_key: string | null;
      scope: 'agents_male' | 'agents_female' | 'bureau' | null;
      /**
       * Nullable, so not every notification has a task state, and a filter on 'pending' passes
       * over those with null. `set_notification_task_status` takes its status as plain text, so
       * the compiler doesn't hold callers of that function to these four values.
       */
      status: 'pending' | 'in_progress' | 'done' | 'cancelled' | null;
      handled_by: string | null;
      handled_at: string | null;
    },
    [
      Key<'notifications_handled_by_fkey', ['handled_by'], 'profiles', ['id'], false>,
      Key<'notifications_user_id_fkey', ['user_id'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * The child is given by name, not by id. `created_student_id` is nullable and can be set by a
   * later update, once there is a profile to point at.
   */
  parent_add_requests: Table<
    {
      parent_id: string;
      first_name: string;
      last_name: string;
    },
    {
      id: string;
      gender: 'male' | 'female' | null;
      birth_date: string | null;
      note: string | null;
      status: string;
      created_student_id: string | null;
      handled_at: string | null;
      created_at: string;
    },
    [
      Key<'parent_add_requests_created_student_id_fkey', ['created_student_id'], 'profiles', ['id'], false>,
      Key<'parent_add_requests_parent_id_fkey', ['parent_id'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * Both columns lead to `profiles`, and neither key is one to one: a parent may have several
   * children and a child several parents. Code that takes the first parent it finds may get
   * another one than `is_primary` marks.
   */
  parent_children: Table<
    {
      parent_id: string;
      child_id: string;
    },
    {
      relationship: string | null;
      is_primary: boolean | null;
    },
    [
      Key<'parent_children_child_id_fkey', ['child_id'], 'profiles', ['id'], false>,
      Key<'parent_children_parent_id_fkey', ['parent_id'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * Nothing is required, so an insert of `{}` compiles. The one setting is nullable: a caller
   * needs a rule for null before calculating with it.
   */
  payment_settings: Table<
    {
    },
    {
      id: number;
      paypal_fee_pct: number | null;
      updated_at: string | null;
    },
    [
    ]
  >;
  payments: Table<
    {
      student_id: string;
      amount: number;
      /**
       * Has to be given with each payment. `sessions.payment_status` knows the first six of these
       * eleven values, so 'waived' or 'refunded' can't be copied to a session.
       */
      status: 'paid' | 'pending' | 'scheduled' | 'late' | 'failed' | 'debt' | 'waived' | 'suspended' | 'refunded' | 'partially_refunded' | 'cancelled';
    },
    {
      id: string;
      session_id: string | null;
      /**
       * Nullable and separate from `amount`, so amounts can't simply be added up: 50 in one
       * currency and 50 in another don't make 100 of either. Group by currency first, with a place
       * for null.
       */
      currency: string | null;
      due_date: string | null;
      paid_date: string | null;
      method: string | null;
      created_at: string;
    },
    [
      Key<'payments_session_id_fkey', ['session_id'], 'sessions', ['id'], false>,
      Key<'payments_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * Holds the proposal beside the former values, so a reviewer can compare without another read.
   * The time is required, while the duration is nullable: null leaves open how long.
   */
  prayer_change_requests: Table<
    {
      teacher_id: string;
      prayer: 'fajr' | 'dhor' | 'asr' | 'maghreb' | 'icha';
      proposed_time: string;
    },
    {
      id: string;
      previous_time: string | null;
      previous_duration: number | null;
      proposed_duration: number | null;
      reason: string | null;
      status: 'pending' | 'approved' | 'rejected';
      reviewed_by: string | null;
      reviewed_at: string | null;
      review_note: string | null;
      effective_date: string | null;
      applied_at: string | null;
      created_at: string;
    },
    [
      Key<'prayer_change_requests_reviewed_by_fkey', ['reviewed_by'], 'profiles', ['id'], false>,
      Key<'prayer_change_requests_teacher_id_fkey', ['teacher_id'], 'profiles', ['id'], false>,
    ]
  >;
  profiles: Table<
    {
      /**
       * The caller has to bring the id, whereas most tables let an insert leave it out.
       * `teachers.id` then repeats the same id.
       */
      id: string;
    },
    {
      email: string | null;
      first_name: string | null;
      last_name: string | null;
      gender: 'male' | 'female' | null;
      /**
       * Nullable, so a profile can exist without a role. A `switch` over the six roles needs a
       * branch for null too.
       */
      role: 'student' | 'parent' | 'teacher' | 'admin' | 'agent_male' | 'agent_female' | null;
      /**
       * A flag beside the role, since `role` holds one value at a time. It is nullable, so compare
       * with true where the answer matters.
       */
      also_student: boolean | null;
      status: string | null;
      /**
       * Its content isn't described here. Narrow it before asking for a permission, so that a
       * missing or odd value counts as not granted.
       */
      permissions: unknown;
      country: string | null;
      nationality: string | null;
      phone: string | null;
      zoom_email: string | null;
      timezone: string | null;
      preferred_lang: string | null;
      program_level: number | null;
      dossier_no: number | null;
      notification_prefs: unknown;
      recovery_codes: string[] | null;
      mfa_enabled_at: string | null;
      created_at: string;
    },
    [
    ]
  >;
  program_levels: Table<
    {
      program_type: 'general' | 'avance' | 'enfant';
      code: string;
      label_fr: string;
    },
    {
      id: string;
      cursus: 'nuvrel' | 'medine' | 'riyad' | 'other' | 'lughati' | null;
      label_ar: string | null;
      position: number | null;
      /**
       * Apart from `position`, and both are nullable. A sort on either needs a decision on where
       * levels with null go.
       */
      scale_value: number | null;
      modules: string[] | null;
    },
    [
    ]
  >;
  push_subscriptions: Table<
    {
      /**
       * Endpoint and user are required, while `keys` may be left out and is `unknown`. The
       * browser's Web Push subscription has both parts, so an insert that forgets the keys
       * compiles yet stores half of it.
       */
      endpoint: string;
      user_id: string;
    },
    {
      keys: unknown;
      created_at: string;
    },
    [
      Key<'push_subscriptions_user_id_fkey', ['user_id'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * Two keys lead to `courses`: the missed course, which is required, and the new one, which is
   * null until there is one. A select that embeds a course must name the key it follows.
   */
  rattrapage_requests: Table<
    {
      original_course_id: string;
      student_id: string;
    },
    {
      id: string;
      requested_date: string | null;
      requested_duration_min: number | null;
      reason: string | null;
      mode: 'reschedule' | 'end_of_session' | 'no_makeup' | null;
      status: 'pending' | 'accepted' | 'cancelled' | 'refused';
      new_course_id: string | null;
      handled_by: string | null;
      handled_at: string | null;
      handled_note: string | null;
      created_at: string;
    },
    [
      Key<'rattrapage_requests_handled_by_fkey', ['handled_by'], 'profiles', ['id'], false>,
      Key<'rattrapage_requests_new_course_id_fkey', ['new_course_id'], 'courses', ['id'], false>,
      Key<'rattrapage_requests_original_course_id_fkey', ['original_course_id'], 'courses', ['id'], false>,
      Key<'rattrapage_requests_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * Nothing is required: even an empty row compiles, so each screen that shows a request has to
   * bear missing names, student and slots. `paid` is the exception among the details: it is a
   * boolean in every full row.
   */
  registration_requests: Table<
    {
    },
    {
      id: string;
      first_name: string | null;
      last_name: string | null;
      student_id: string | null;
      teacher_id: string | null;
      weekly_slots: unknown;
      duration_min: number | null;
      paid: boolean;
      test_state: 'todo' | 'sent' | 'done' | null;
      test_url: string | null;
      test_title: string | null;
      test_files: unknown;
      test_message: string | null;
      submitted_at: string | null;
      slot_released_at: string | null;
      slot_reclaimed_at: string | null;
      created_at: string;
    },
    [
      Key<'registration_requests_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
      Key<'registration_requests_teacher_id_fkey', ['teacher_id'], 'profiles', ['id'], false>,
    ]
  >;
  regles_forcables: Table<
    {
      /**
       * The target of `forcages.regle`. Changing a code that is in use touches the rows there,
       * because they refer to this text and not to a number.
       */
      code: string;
    },
    {
      niveau: string | null;
      forcable: boolean;
    },
    [
    ]
  >;
  /**
   * Has no `id`: year and month together address a period. A filter on the month alone would match
   * that month in each year.
   */
  salary_periods: Table<
    {
      year: number;
      month: number;
    },
    {
      status: 'open' | 'closed';
      period_start: string | null;
      period_end: string | null;
      opened_at: string | null;
      closed_at: string | null;
      closed_by: string | null;
      notes: string | null;
    },
    [
      Key<'salary_periods_closed_by_fkey', ['closed_by'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * The session and the student are both stored, so a request can be found from either side
   * without a join. The status is plain text, unlike the fixed lists of many other requests.
   */
  session_pause_requests: Table<
    {
      session_id: string;
      student_id: string;
    },
    {
      id: string;
      status: string;
      reason: string | null;
      bureau_note: string | null;
      requested_at: string | null;
      validated_at: string | null;
      validated_by: string | null;
      effective_at: string | null;
      expires_at: string | null;
      resume_requested_at: string | null;
      resumed_at: string | null;
      resumed_by: string | null;
      cancelled_courses_count: number | null;
      /**
       * One slot spread over three nullable columns, whereas `resume_slots` can hold them in one
       * value of unknown shape. The types don't say which of the two is filled, so a reader has to
       * be ready for either.
       */
      resume_slot_day: number | null;
      resume_slot_time: string | null;
      resume_slot_duration_min: number | null;
      resume_slots: unknown;
      created_at: string;
    },
    [
      Key<'session_pause_requests_resumed_by_fkey', ['resumed_by'], 'profiles', ['id'], false>,
      Key<'session_pause_requests_session_id_fkey', ['session_id'], 'sessions', ['id'], false>,
      Key<'session_pause_requests_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
      Key<'session_pause_requests_validated_by_fkey', ['validated_by'], 'profiles', ['id'], false>,
    ]
  >;
  session_slot_change_requests: Table<
    {
      session_id: string;
      student_id: string;
      kind: 'slot_change' | 'frequency_change';
    },
    {
      id: string;
      /**
       * Old and requested slots stand side by side, as do the days per week. A request thus still
       * shows what it started from after the session itself has changed. Both slot columns must be
       * narrowed before they are compared.
       */
      current_slots: unknown;
      requested_slots: unknown;
      current_days_per_week: number | null;
      requested_days_per_week: number | null;
      reason: string | null;
      status: string;
      created_at: string;
      decided_at: string | null;
      decision_note: string | null;
    },
    [
      Key<'session_slot_change_requests_session_id_fkey', ['session_id'], 'sessions', ['id'], false>,
      Key<'session_slot_change_requests_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
    ]
  >;
  session_stop_requests: Table<
    {
      session_id: string;
      student_id: string;
    },
    {
      id: string;
      /**
       * Stops and resumptions share this table, so a search for open stop requests must filter on
       * the kind as well as on the status. The column is nullable, so decide what null counts as.
       */
      kind: 'stop' | 'resume' | null;
      status: string;
      reason: string | null;
      decision_reason: string | null;
      requested_at: string;
      decided_at: string | null;
    },
    [
      Key<'session_stop_requests_session_id_fkey', ['session_id'], 'sessions', ['id'], false>,
      Key<'session_stop_requests_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * Links sessions and students many to many: neither key is one to one. As `sessions` also has
   * its own `student_id`, a search for someone's sessions through one of the two ways may not find
   * them all.
   */
  session_students: Table<
    {
      session_id: string;
      student_id: string;
    },
    {
    },
    [
      Key<'session_students_session_id_fkey', ['session_id'], 'sessions', ['id'], false>,
      Key<'session_students_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * No column is required for a new session, and five keys lead away from it: four to `profiles`,
   * one to `sessions` itself. An embedded profile therefore has to name its key, or student,
   * teacher and payer can't be told apart.
   */
  sessions: Table<
    {
    },
    {
      id: string;
      ref: string | null;
      student_id: string | null;
      teacher_id: string | null;
      payer_student_id: string | null;
      pending_payer_student_id: string | null;
      /**
       * Points at another session. `parent_session_id` is null for one without a parent, so a walk
       * back through the chain ends there.
       */
      parent_session_id: string | null;
      subject: string | null;
      mode: 'individuel' | 'binome' | 'groupe' | null;
      status: 'active' | 'pending_payment' | 'paused' | 'suspended' | 'ended' | 'cancelled' | 'completed';
      payment_status: 'paid' | 'pending' | 'scheduled' | 'late' | 'failed' | 'debt' | null;
      /**
       * Stored beside a `status` that also knows 'paused'. The types don't keep the two in step,
       * so an update of one has to think of the other.
       */
      is_paused: boolean | null;
      start_date: string | null;
      end_date: string | null;
      weekly_slots: unknown;
      days_per_week: number | null;
      course_duration_min: number | null;
      quota_courses: number | null;
      price: number | null;
      currency: string | null;
      auto_renew: boolean | null;
      stop_after_renewal: boolean | null;
      renouvellement_manuel: boolean | null;
      free_by_office: boolean | null;
      renewed_at: string | null;
      stop_requested_at: string | null;
      suspended_at: string | null;
      auto_suspended_at: string | null;
      program_type: 'general' | 'avance' | 'enfant' | null;
      program_name: string | null;
      program_custom: string | null;
      program_book_level: string | null;
      created_at: string;
    },
    [
      Key<'sessions_parent_session_id_fkey', ['parent_session_id'], 'sessions', ['id'], false>,
      Key<'sessions_payer_student_id_fkey', ['payer_student_id'], 'profiles', ['id'], false>,
      Key<'sessions_pending_payer_student_id_fkey', ['pending_payer_student_id'], 'profiles', ['id'], false>,
      Key<'sessions_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
      Key<'sessions_teacher_id_fkey', ['teacher_id'], 'profiles', ['id'], false>,
    ]
  >;
  student_evaluations: Table<
    {
      student_id: string;
      teacher_id: string;
      /**
       * Required, yet without a foreign key: no table is tied to it here. `program_label` is the
       * text that comes with the row, and it is nullable.
       */
      program_id: string;
      exam_date: string;
    },
    {
      id: string;
      session_id: string | null;
      program_label: string | null;
      level: string | null;
      /**
       * Written, oral and overall scores are three nullable columns. An average has to leave null
       * out instead of taking it as 0: 16 and null would otherwise become 8.
       */
      written_score: number | null;
      oral_score: number | null;
      comment: string | null;
      is_level_exam: boolean;
      exam_part: 'first_half' | 'second_half' | 'full' | null;
      level_validated: boolean;
      score: number | null;
      created_at: string;
      updated_at: string;
    },
    [
      Key<'student_evaluations_session_id_fkey', ['session_id'], 'sessions', ['id'], false>,
      Key<'student_evaluations_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
      Key<'student_evaluations_teacher_id_fkey', ['teacher_id'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * The user's key is one to one, so a user has at most one testimonial. A second one has to be an
   * update of the first; a plain insert for the same user is refused.
   */
  student_testimonials: Table<
    {
      user_id: string;
      author_name: string;
      quote: string;
      gender: 'male' | 'female';
    },
    {
      id: string;
      location: string | null;
      rating: number | null;
      title: string | null;
      photo_url: string | null;
      /**
       * May be left out of an insert, like `status`. Code that has asked for consent should send
       * the answer along, or the row won't say what the user chose.
       */
      consent: boolean;
      status: 'pending' | 'approved' | 'rejected';
      reviewed_at: string | null;
      reviewed_by: string | null;
      admin_note: string | null;
      teacher_id: string | null;
      created_at: string;
      updated_at: string | null;
    },
    [
      Key<'student_testimonials_reviewed_by_fkey', ['reviewed_by'], 'profiles', ['id'], false>,
      Key<'student_testimonials_teacher_id_fkey', ['teacher_id'], 'profiles', ['id'], false>,
      Key<'student_testimonials_user_id_fkey', ['user_id'], 'profiles', ['id'], true>,
    ]
  >;
  subscription_change_requests: Table<
    {
      subscription_id: string;
      student_id: string;
      request_type: 'frequency_change' | 'billing_date_change' | 'cancellation';
    },
    {
      id: string;
      status: string;
      /**
       * Its content is `unknown`, and the compiler doesn't link it to `request_type`. Look at the
       * type first, then check the fields expected for it.
       */
      request_data: unknown;
      reason: string | null;
      reviewed_at: string | null;
      reviewed_by: string | null;
      review_note: string | null;
      created_at: string;
    },
    [
      Key<'subscription_change_requests_reviewed_by_fkey', ['reviewed_by'], 'profiles', ['id'], false>,
      Key<'subscription_change_requests_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
      Key<'subscription_change_requests_subscription_id_fkey', ['subscription_id'], 'subscriptions', ['id'], false>,
    ]
  >;
  subscriptions: Table<
    {
      session_id: string;
      student_id: string;
      /**
       * The two plans don't run alike: 4 weeks are 28 days and come round 13 times in 364 days, a
       * month 12 times a year. Prices of both kinds can't be compared without converting them.
       */
      plan_type: '4weeks' | 'monthly';
      /**
       * Required here, where most tables let an insert leave the status out: each caller has to
       * say in which state the subscription starts.
       */
      status: 'pending_request' | 'pending_payment' | 'active' | 'trialing' | 'past_due' | 'cancelled';
    },
    {
      id: string;
      plan_label: string | null;
      plan_price: number | null;
      plan_currency: string;
      billing_day: number | null;
      /**
       * Nullable, as is the customer id: a row can exist before or without anything at Stripe.
       * Check for null before any call that needs the id.
       */
      stripe_subscription_id: string | null;
      stripe_customer_id: string | null;
      requested_at: string | null;
      reviewed_at: string | null;
      reviewed_by: string | null;
      review_note: string | null;
      activated_at: string | null;
      next_billing_at: string | null;
      cancel_at: string | null;
      cancellation_requested_at: string | null;
      cancelled_at: string | null;
      cancellation_note: string | null;
      created_at: string;
      updated_at: string;
    },
    [
      Key<'subscriptions_reviewed_by_fkey', ['reviewed_by'], 'profiles', ['id'], false>,
      Key<'subscriptions_session_id_fkey', ['session_id'], 'sessions', ['id'], false>,
      Key<'subscriptions_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
    ]
  >;
  support_messages: Table<
    {
      thread_id: string;
      author_id: string;
      /**
       * Has neither 'parent' nor null, which `profiles.role` both allows. An author's role must be
       * narrowed before it is stored with a message.
       */
      author_role: 'student' | 'teacher' | 'admin' | 'agent_male' | 'agent_female';
      body: string;
    },
    {
      id: string;
      attachments: unknown;
      /**
       * A boolean in each full row, though an insert may leave it out. Name it when writing an
       * internal note, so that the row doesn't depend on a default.
       */
      is_internal: boolean;
      edited_at: string | null;
      created_at: string;
    },
    [
      Key<'support_messages_author_id_fkey', ['author_id'], 'profiles', ['id'], false>,
      Key<'support_messages_thread_id_fkey', ['thread_id'], 'support_threads', ['id'], false>,
    ]
  >;
  support_settings: Table<
    {
    },
    {
      id: number;
      /**
       * Days and hours without a suffix stand beside a second set ending in `_sisters`, while the
       * addresses and closing messages carry a suffix on both sides. Swapping the one suffix for
       * the other in code thus gives no column for the hours.
       */
      open_days: number[] | null;
      open_hour: number | null;
      close_hour: number | null;
      email_brothers: string | null;
      open_days_sisters: number[] | null;
      open_hour_sisters: number | null;
      close_hour_sisters: number | null;
      email_sisters: string | null;
      closed_message_fr_brothers: string | null;
      closed_message_en_brothers: string | null;
      closed_message_ar_brothers: string | null;
      closed_message_ru_brothers: string | null;
      closed_message_fr_sisters: string | null;
      closed_message_en_sisters: string | null;
      closed_message_ar_sisters: string | null;
      closed_message_ru_sisters: string | null;
      updated_at: string | null;
      updated_by: string | null;
    },
    [
      Key<'support_settings_updated_by_fkey', ['updated_by'], 'profiles', ['id'], false>,
    ]
  >;
  support_threads: Table<
    {
      subject: string;
    },
    {
      id: string;
      student_id: string | null;
      teacher_id: string | null;
      admin_id: string | null;
      ticket_number: number;
      category: string | null;
      category_other: string | null;
      initiated_by: string | null;
      status: 'open' | 'in_progress' | 'waiting_reply' | 'task' | 'closed';
      priority: string | null;
      assigned_to: string | null;
      assigned_at: string | null;
      last_message_at: string;
      /**
       * Coarser than `last_message_role`: this list has 'bureau' where the roles of message
       * authors tell admin and agents apart. An author's role can't be written here as it is.
       */
      last_message_by: 'student' | 'teacher' | 'bureau' | null;
      last_message_role: string | null;
      /**
       * One of five separate unread flags, each for its own reader. Clearing one leaves the others
       * as they are, and each is nullable, so compare with true to find unread threads.
       */
      unread_for_student: boolean | null;
      unread_for_bureau: boolean | null;
      unread_for_admin: boolean | null;
      unread_for_agent_male: boolean | null;
      unread_for_agent_female: boolean | null;
      scope_gender: 'male' | 'female' | null;
      closed_at: string | null;
      closed_by: string | null;
      created_at: string;
      updated_at: string | null;
    },
    [
      Key<'support_threads_admin_id_fkey', ['admin_id'], 'profiles', ['id'], false>,
      Key<'support_threads_assigned_to_fkey', ['assigned_to'], 'profiles', ['id'], false>,
      Key<'support_threads_closed_by_fkey', ['closed_by'], 'profiles', ['id'], false>,
      Key<'support_threads_student_id_fkey', ['student_id'], 'profiles', ['id'], false>,
      Key<'support_threads_teacher_id_fkey', ['teacher_id'], 'profiles', ['id'], false>,
    ]
  >;
  teacher_absence_requests: Table<
    {
      teacher_id: string;
      /**
       * The compiler doesn't tie 'course' to `course_id`, which stays nullable. Code that handles
       * a request for one course has to check that the course is named.
       */
      kind: 'full_day' | 'course';
      absence_date: string;
      reason: string;
    },
    {
      id: string;
      course_id: string | null;
      status: 'pending' | 'approved' | 'rejected';
      reviewer_id: string | null;
      reviewer_note: string | null;
      reviewed_at: string | null;
      created_at: string;
    },
    [
      Key<'teacher_absence_requests_course_id_fkey', ['course_id'], 'courses', ['id'], false>,
      Key<'teacher_absence_requests_reviewer_id_fkey', ['reviewer_id'], 'profiles', ['id'], false>,
      Key<'teacher_absence_requests_teacher_id_fkey', ['teacher_id'], 'profiles', ['id'], false>,
    ]
  >;
  teacher_availability: Table<
    {
      teacher_id: string;
      day_of_week: number;
      /**
       * The hours are required, the minutes may be left out of an insert but are numbers in each
       * full row. Code that compares hours alone loses the part in `start_min` and `end_min`.
       */
      start_hour: number;
      end_hour: number;
    },
    {
      id: string;
      start_min: number;
      end_min: number;
      /**
       * A row can stand for the opposite of free time, so the mere presence of a row for a day
       * proves nothing. Read this flag before offering the slot.
       */
      is_unavailable: boolean;
      note: string | null;
      created_at: string | null;
      updated_at: string | null;
    },
    [
      Key<'teacher_availability_teacher_id_fkey', ['teacher_id'], 'profiles', ['id'], false>,
    ]
  >;
  teacher_loans: Table<
    {
      teacher_id: string;
    },
    {
      id: string;
      status: string | null;
      monthly_installment: number | null;
      remaining: number | null;
    },
    [
      Key<'teacher_loans_teacher_id_fkey', ['teacher_id'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * The key leads to `teachers`, not to `profiles` as for the other salary tables. As
   * `teachers.id` refers to `profiles.id` in turn, the order for a new teacher is profile,
   * teacher, payroll. It is one to one: one rate for each teacher.
   */
  teacher_payroll: Table<
    {
      teacher_id: string;
    },
    {
      hourly_rate: number | null;
      salary_transfer_phone: string | null;
    },
    [
      Key<'teacher_payroll_teacher_id_fkey', ['teacher_id'], 'teachers', ['id'], true>,
    ]
  >;
  teacher_penalties: Table<
    {
      teacher_id: string;
      infraction_date: string;
      reason_key: string;
    },
    {
      id: string;
      infraction_time: string | null;
      deduction_minutes: number | null;
      comment: string | null;
      attachment_url: string | null;
      /**
       * A cancelled penalty stays in the table. Filter on 'active' before adding up minutes: with
       * 10 active and 15 cancelled the sum is 10, not 25.
       */
      status: 'active' | 'cancelled';
      created_by: string | null;
      created_at: string | null;
      cancelled_by: string | null;
      cancelled_at: string | null;
      cancel_note: string | null;
    },
    [
      Key<'teacher_penalties_cancelled_by_fkey', ['cancelled_by'], 'profiles', ['id'], false>,
      Key<'teacher_penalties_created_by_fkey', ['created_by'], 'profiles', ['id'], false>,
      Key<'teacher_penalties_teacher_id_fkey', ['teacher_id'], 'profiles', ['id'], false>,
    ]
  >;
  teacher_recurring_bonuses: Table<
    {
      teacher_id: string;
    },
    {
      id: string;
      category: string | null;
      amount: number | null;
      currency: string | null;
      note: string | null;
      debut: string | null;
      fin: string | null;
      /**
       * Stands apart from `debut` and `fin`: the compiler knows no link between the flag and the
       * two dates, so a query has to look at both if both are to count.
       */
      active: boolean;
    },
    [
      Key<'teacher_recurring_bonuses_teacher_id_fkey', ['teacher_id'], 'profiles', ['id'], false>,
    ]
  >;
  teacher_salary_adjustments: Table<
    {
      teacher_id: string;
      month: number;
      year: number;
      /**
       * Says which way the amount goes. A sum over `amount` alone mixes the two: a bonus of 50 and
       * a deduction of 20 make 30 more, not 70.
       */
      type: 'bonus' | 'deduction';
      amount: number;
    },
    {
      id: string;
      category: string | null;
      note: string | null;
      created_at: string | null;
    },
    [
      Key<'teacher_salary_adjustments_teacher_id_fkey', ['teacher_id'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * The result is stored part by part, and each figure is nullable. `loan_id` leads to the loan
   * that `loan_deduction` sits beside; a payment without a loan has null there.
   */
  teacher_salary_payments: Table<
    {
      teacher_id: string;
      month: number;
      year: number;
    },
    {
      id: string;
      hours_worked: number | null;
      hourly_rate: number | null;
      gross_salary: number | null;
      total_bonuses: number | null;
      total_deductions: number | null;
      loan_deduction: number | null;
      net_salary: number | null;
      loan_id: string | null;
      paid_at: string | null;
      paid_by: string | null;
      notes: string | null;
    },
    [
      Key<'teacher_salary_payments_loan_id_fkey', ['loan_id'], 'teacher_loans', ['id'], false>,
      Key<'teacher_salary_payments_paid_by_fkey', ['paid_by'], 'profiles', ['id'], false>,
      Key<'teacher_salary_payments_teacher_id_fkey', ['teacher_id'], 'profiles', ['id'], false>,
    ]
  >;
  /**
   * Keeps the teacher's name, rate and totals as columns of its own, so a past month can be read
   * without calculating it again from `teacher_payroll` and the courses. All of these figures are
   * nullable.
   */
  teacher_salary_snapshots: Table<
    {
      teacher_id: string;
      year: number;
      month: number;
      status: string;
    },
    {
      id: string;
      teacher_name: string | null;
      teacher_email: string | null;
      hourly_rate: number | null;
      hours_worked: number | null;
      penalty_minutes: number | null;
      penalty_amount: number | null;
      gross_salary: number | null;
      total_bonuses: number | null;
      total_deductions: number | null;
      net_salary: number | null;
      courses_total: number | null;
      courses_done: number | null;
      courses_absent_unjustified: number | null;
      courses_cancelled: number | null;
      courses_unconfirmed: number | null;
      detail: unknown;
      computed_at: string | null;
      validated_at: string | null;
      paid_at: string | null;
      closed_at: string | null;
    },
    [
      Key<'teacher_salary_snapshots_teacher_id_fkey', ['teacher_id'], 'profiles', ['id'], false>,
    ]
  >;
  teachers: Table<
    {
      /**
       * Both the row's own id and a one-to-one key to `profiles`: the profile has to exist first,
       * and a person has at most one teacher row.
       */
      id: string;
    },
    {
      subjects: string[] | null;
      ijaza: unknown;
      home_country: string | null;
      prayer_times: unknown;
      status: string | null;
    },
    [
      Key<'teachers_id_fkey', ['id'], 'profiles', ['id'], true>,
    ]
  >;
  /**
   * Each of the names is nullable, `name` included, so a chain of fallbacks through the languages
   * needs a last resort that doesn't come from the row.
   */
  tracking_templates: Table<
    {
    },
    {
      id: string;
      name: string | null;
      name_fr: string | null;
      name_en: string | null;
      name_ar: string | null;
      name_ru: string | null;
      name_es: string | null;
      subject_match: string | null;
      fields: unknown;
      is_active: boolean | null;
      is_default: boolean | null;
      display_order: number | null;
      created_at: string;
      updated_at: string;
    },
    [
    ]
  >;
  user_presence: Table<
    {
      user_id: string;
      /**
       * Goes with the user, so someone with two open tabs can have two rows. To count people,
       * count different users, not rows.
       */
      tab_id: string;
    },
    {
      role: string | null;
      path: string | null;
      device: 'mobile' | 'tablet' | 'desktop' | 'unknown' | null;
      started_at: string;
      last_seen_at: string;
      left_at: string | null;
    },
    [
      Key<'user_presence_user_id_fkey', ['user_id'], 'profiles', ['id'], false>,
    ]
  >;
  wise_settings: Table<
    {
    },
    {
      id: number;
      /**
       * Nullable, so there are three answers. Comparing with true keeps null from being taken as
       * switched on.
       */
      is_enabled: boolean | null;
      iban: string | null;
      bic: string | null;
      beneficiary_name: string | null;
      beneficiary_address: string | null;
      bank_name: string | null;
      bank_address: string | null;
      default_currency: string | null;
      reference_prefix: string | null;
      payment_delay_days: number | null;
      amount_tolerance_pct: number | null;
      instructions_note: string | null;
      updated_at: string | null;
    },
    [
    ]
  >;
};

/**
 * Each entry gives the named arguments of a function and what comes back. A `?` marks an argument
 * that may be left out; `| null` says that null is accepted, not that it makes sense. `Returns:
 * undefined` means that there is no result to read, so look at the call's error to learn whether
 * it worked. `Given` works for the entries that return an array and is `never` for the rest.
 */
type Functions = {
  cancel_session_resume_request: {
    Args: { p_session_id: string | null };
    Returns: undefined;
  };
  cancel_session_stop_request: {
    Args: { p_session_id: string | null };
    Returns: undefined;
  };
  enregistrer_appareil_push: {
    Args: { p_jeton: string | null };
    Returns: undefined;
  };
  request_session_resume: {
    /**
     * The reason is optional, the session isn't. The request is taken back by
     * `cancel_session_resume_request`, which needs the session's id alone.
     */
    Args: { p_session_id: string | null; p_reason?: string | null };
    Returns: undefined;
  };
  request_session_stop: {
    Args: { p_session_id: string | null; p_reason?: string | null };
    Returns: undefined;
  };
  retirer_appareil_push: {
    Args: { p_jeton: string | null };
    Returns: undefined;
  };
  rpc_assign_exam_for_level: {
    Args: { p_student: string | null; p_level: number | null };
    /**
     * An array, so it may also be empty: check for a first row before reading it. Each field can
     * be null as well, `book_id` included.
     */
    Returns: ({ book_id: string | null; book_title: string | null; is_generic: boolean | null })[];
  };
  rpc_autoriser_forcage: {
    /**
     * The rule is the one argument that must be named. Its code has to match
     * `regles_forcables.code` where a row of `forcages` is to refer to it.
     */
    Args: { p_regle: string | null; p_message?: string | null; p_operation?: string | null; p_entite_type?: string | null; p_entite_id?: string | null; p_entite_label?: string | null; p_motif?: string | null; p_confirmation?: string | null; p_groupe?: string | null };
    /**
     * One object, not an array, so `Given` yields `never` for this function. Keep `groupe`: it is
     * the argument by which `rpc_forcage_termine` finds its way back. It may be null, so check it
     * first.
     */
    Returns: { id: string | null; groupe: string | null };
  };
  rpc_course_links: {
    /**
     * A readonly list is accepted, so callers can pass an array that they may not change. The same
     * goes for `rpc_next_renewal_dates`: one call serves many sessions instead of one call for
     * each.
     */
    Args: { p_session_ids: readonly string[] | null };
    Returns: ({ child_id: string | null; parent_id: string | null; parent_date: string | null; child_date: string | null; parent_status: string | null; parent_note: string | null; parent_absence_kind: string | null })[];
  };
  rpc_forcage_termine: {
    Args: { p_groupe: string | null; p_ok: boolean | null; p_resultat?: unknown; p_erreur?: string | null };
    Returns: unknown;
  };
  rpc_get_teacher_marks: {
    /**
     * A record without keys: the function takes no arguments.
     */
    Args: Record<never, never>;
    Returns: ({ id: string | null; punctuality: number | null; pedagogy: number | null; patience: number | null; connection: number | null })[];
  };
  rpc_learners_busy: {
    Args: { p_session_id: string | null; p_from: string | null; p_to: string | null };
    /**
     * Gives a start and a length, not an end: a start at 10:00 with 90 minutes is busy until
     * 11:30. A null length gives no end at all, so settle that case before comparing.
     */
    Returns: ({ busy_start: string | null; duration_min: number | null; kind: string | null })[];
  };
  rpc_mark_exam_viewed: {
    Args: { p_exam_id: string | null };
    Returns: undefined;
  };
  rpc_next_renewal_dates: {
    Args: { p_session_ids: readonly string[] | null };
    Returns: ({ session_id: string | null; next_renewal_date: string | null })[];
  };
  rpc_presence_heartbeat: {
    /**
     * The device is plain text here, while `user_presence.device` has a fixed list. A misspelt
     * value compiles in the call.
     */
    Args: { p_tab_id: string | null; p_path?: string | null; p_device?: string | null };
    Returns: undefined;
  };
  rpc_presence_offline: {
    Args: Record<never, never>;
    Returns: undefined;
  };
  rpc_salary_month_inputs: {
    Args: { p_year: number | null; p_month: number | null; p_teacher_id: string | null };
    /**
     * Typed `unknown`, as are the two course bundles below: the result has to be checked and given
     * a type by the caller.
     */
    Returns: unknown;
  };
  rpc_student_courses_bundle: {
    Args: { p_start: string | null; p_end: string | null };
    Returns: unknown;
  };
  rpc_teacher_busy_slots: {
    Args: { p_teacher_id: string | null; p_from: string | null; p_to: string | null };
    /**
     * Has `source_id` besides what `rpc_learners_busy` gives, so a caller can recognise the entry
     * that it is about to move and leave it out.
     */
    Returns: ({ busy_start: string | null; duration_min: number | null; kind: string | null; source_id: string | null })[];
  };
  rpc_teacher_courses_bundle: {
    Args: { p_start: string | null; p_end: string | null };
    Returns: unknown;
  };
  rpc_teacher_slot_is_free: {
    /**
     * The two optional ids name a session and a request to leave aside. Without them, something
     * being moved could be found in the way of itself.
     */
    Args: { p_teacher_id: string | null; p_date: string | null; p_duration_min: number | null; p_exclude_session_id?: string | null; p_exclude_request_id?: string | null };
    /**
     * Null is possible besides yes and no. Take the slot as free on true alone; `!== false` would
     * let null through.
     */
    Returns: boolean | null;
  };
  set_notification_task_status: {
    Args: { p_notification_id: string | null; p_status: string | null };
    Returns: unknown;
  };
  use_recovery_code: {
    Args: { p_code: string | null };
    /**
     * As with the slot check, null is not a yes: accept the code on true alone.
     */
    Returns: boolean | null;
  };
};
