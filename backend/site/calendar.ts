/*
 * Serves a person's lessons as an iCalendar feed to whoever knows the token that ends the path.
 * The token leads to its owner, the owner to the lessons taught or attended, and each lesson
 * becomes one event. Times are written in UTC, so the reader's calendar converts them.
 */
import type { Routes } from './route';

/** Commas, semicolons and line ends have a meaning in the file. */
const escaped = (value: string) => value.replace(/[\\;,]/g, '\\$&').replace(/\r?\n/g, '\\n');
/**
 * Drops dashes, colons and fractions of a second: a time part of 17:05:00.000Z becomes 170500Z.
 */
const stamp = (instant: Date) => instant.toISOString().replace(/[-:]|\.\d+/g, '');

export const calendarRoutes: Routes = {
  'GET calendar/*': {
    async anybody({ rest, db, clock }) {
      const found = await db.full(async (tx) => {
        const [owner] = await tx.query<{ user_id: string }>(
          `select user_id from calendar_tokens join profiles p on p.id = user_id
           where token = $1 and p.status is distinct from 'suspended'`,
          [rest],
        );
        // Null means an unknown token or a suspended owner and ends in the 404; an owner without
        // lessons has an empty array, which is truthy, and gets a calendar without events.
        if (!owner) return null;
        return tx.query<{ id: string; starts: Date; minutes: number; subject: string }>(
          `select c.id, c.course_date as starts, coalesce(nullif(c.duration_min, 0), 60) as minutes,
             coalesce(s.subject, 'Cours') as subject
           from courses c join sessions s on s.id = c.session_id
           where c.status in ('scheduled', 'done') and (coalesce(c.teacher_id, s.teacher_id) = $1
             or exists (select 1 from site.members m where m.session_id = s.id and m.student_id = $1))
           order by c.course_date`,
          [owner.user_id],
        );
      });
      if (!found) return new Response('Calendrier inconnu', { status: 404 });
      const lines = [
        'BEGIN:VCALENDAR',
        'VERSION:2.0',
        'PRODID:-//Nuvrel//Planning//FR',
        ...found.flatMap((lesson) => [
          'BEGIN:VEVENT',
          `UID:${lesson.id}@nuvrel`,
          `DTSTAMP:${stamp(new Date(clock()))}`,
          `DTSTART:${stamp(lesson.starts)}`,
          `DTEND:${stamp(new Date(lesson.starts.getTime() + lesson.minutes * 60_000))}`,
          `SUMMARY:${escaped(lesson.subject)}`,
          'END:VEVENT',
        ]),
        'END:VCALENDAR',
        '',
      ];
      return new Response(lines.join('\r\n'), { headers: { 'content-type': 'text/calendar; charset=utf-8' } });
    },
  },
};
