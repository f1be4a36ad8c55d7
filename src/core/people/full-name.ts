type Name = string | null | undefined;

/** "Amina Haddad"; "" when neither name is known. */
export function fullName(first: Name, last: Name): string {
  return `${first ?? ''} ${last ?? ''}`.trim();
}

/** The same for the record of a person. */
export function nomDe({ firstName, lastName }: { firstName: string; lastName: string }): string {
  return fullName(firstName, lastName);
}
