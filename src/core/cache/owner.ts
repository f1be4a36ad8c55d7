let owner: string | null | undefined;
let follow: ((userId: string | null) => void) | undefined;

/** Whose answers the shared cache keeps. The sign-in says so; the cache itself comes with what a signed-in user needs. */
export function setDedupeOwner(userId: string | null): void {
  owner = userId;
  follow?.(userId);
}

export function followOwner(change: (userId: string | null) => void): void {
  follow = change;
  if (owner !== undefined) change(owner);
}
