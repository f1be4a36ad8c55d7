/** "18/12/26 → 18/01/27", in the direction in which the page is read. */
export function Periode({ debut, fin }: { debut: string; fin: string }) {
  return (
    <span className="whitespace-nowrap">
      <bdi>{debut}</bdi> <span className="inline-block rtl:-scale-x-100">→</span> <bdi>{fin}</bdi>
    </span>
  );
}
