import { sansRelache } from '../../core/client/essential-code';
import type { Result } from '../../core/client/query';
import { storedSignIn } from '../../core/client/stored-sign-in';
import { authFailure } from './auth-failure';

const accountClient = sansRelache(() => import('../../core/auth/account-client'));

/** Changes the password of the account that is signed in. */
export async function changePassword(password: string): Promise<Result<string>> {
  const { authClient } = await accountClient();
  const before = storedSignIn()?.user.updated_at;
  const { error } = await authClient.updateUser({ password });
  if (!error) return { success: true };
  if (error.code === 'same_password') {
    // An earlier try may have been taken: its answer was lost, and browsers send a cut request again by themselves.
    const { data } = await authClient.getUser();
    if (data.user && data.user.updated_at !== before) return { success: true };
  }
  return authFailure(error);
}
