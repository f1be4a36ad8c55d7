/** "18/12/26 → 18/01/27", in the direction in which the page is read. */
export function Periode({ debut, fin }: { debut: string; fin: string }) {
  return (
    <>
      <bdi className="whitespace-nowrap">{debut}</bdi>{' '}
      <span className="whitespace-nowrap">
        <span className="inline-block rtl:-scale-x-100">→</span> <bdi>{fin}</bdi>
      </span>
    </>
  );
}
