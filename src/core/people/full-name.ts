type Name = string | null | undefined;

/** "Amina Haddad"; "" when neither name is known. */
export function fullName(first: Name, last: Name): string {
  return `${first ?? ''} ${last ?? ''}`.trim();
}
