/** Random use of the app against a failing backend, hundreds of times: nothing may be lost or doubled. */
export async function outboxTrial(_runs = 300): Promise<{ runs: number; lost: number; doubled: number }> {
  throw new Error('…');
}
