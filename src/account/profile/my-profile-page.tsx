import { useAuth } from '../../core/auth/auth-context';
import { TeacherProfile } from '../teacher-profile/teacher-profile';
import { BasicProfile } from './basic-profile';

/** The account of every role. Another child's profile begins anew: nothing typed for one stands under the next. */
export default function MyProfilePage() {
  const { user } = useAuth();
  if (!user) return null;
  return (
    <div key={user.id} className="flex flex-col gap-6">
      {user.role === 'teacher' ? <TeacherProfile user={user} /> : <BasicProfile user={user} />}
    </div>
  );
}
