/*
 * Shows the teacher's library under one header with three tabs, starting with the folders.
 * `pourProfs` wraps the component and supplies `user`, whose id only the boards tab needs. The
 * open tab is local state, so it goes back to the folders when the page is mounted anew.
 */
import { Library } from 'lucide-react';
import { useState } from 'react';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { pourProfs } from '../../ui/page-guard';
import { PageHeader } from '../../ui/page-header';
import { Onglets } from '../../ui/tabs';
import { CourseBoardsTab } from '../boards/course-boards-tab';
import { LibraryFolderTree } from './library-folders';
import { LibraryProgrammeTab } from './library-programme';
import { LIBRARY_PAGE_TEXTS } from './teacher-library-texts';

/** All that a teacher needs to teach a level: books by folder and by level, and the boards of words. */
export default pourProfs(function TeacherLibraryPage({ user }) {
  const t = textPicker(LIBRARY_PAGE_TEXTS, useLangueAppli());
  // The same three keys appear in the tab list and in the conditions below. Only the open tab's
  // component is mounted, so what another one held in its own state is gone after a switch.
  const [onglet, setOnglet] = useState<'folders' | 'program' | 'boards'>('folders');
  return (
    <div className="flex flex-col gap-4">
      <PageHeader kicker={t.kicker} title={t.title} subtitle={t.subtitle} icon={Library} />
      <Onglets
        libelle={t.title}
        ouvert={onglet}
        ouvrir={setOnglet}
        onglets={[
          { cle: 'folders', texte: `🗂️ ${t.folders}` },
          { cle: 'program', texte: `📚 ${t.program}` },
          { cle: 'boards', texte: `🧾 ${t.boards}` },
        ]}
      >
        <div className="flex flex-col gap-4">
          {onglet === 'folders' && <LibraryFolderTree />}
          {onglet === 'program' && <LibraryProgrammeTab />}
          {onglet === 'boards' && <CourseBoardsTab teacherId={user.id} />}
        </div>
      </Onglets>
    </div>
  );
});
