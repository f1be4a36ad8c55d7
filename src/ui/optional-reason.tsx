import { Plus } from 'lucide-react';
import { useId, useState, type ComponentProps } from 'react';
import { boutonTexte } from './classes';
import { LuEnFamille } from './family-reads';
import { ChampTexte } from './field';

interface Props extends ComponentProps<typeof ChampTexte> {
  /** In whose name the office is asked: a parent learns who else reads it. */
  eleve?: string;
}

/** A text that few will write, folded behind its label. Once something is typed it stays open. */
export function MotifFacultatif({ eleve = '', ...props }: Props) {
  const [ouvert, setOuvert] = useState(false);
  const id = useId();
  if (ouvert || props.value) {
    return (
      <div className="flex flex-col gap-1.5">
        <LuEnFamille id={id} eleve={eleve} />
        <ChampTexte autoFocus={ouvert} decritPar={id} {...props} />
      </div>
    );
  }
  return (
    <button type="button" onClick={() => setOuvert(true)} className={`${boutonTexte} -ms-2`}>
      <Plus />
      {props.libelle}
    </button>
  );
}
