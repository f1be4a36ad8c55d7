import { Plus } from 'lucide-react';
import { useState, type ComponentProps } from 'react';
import { boutonTexte } from './classes';
import { ChampTexte } from './field';

/** A text that few will write, folded behind its label. Once something is typed it stays open. */
export function MotifFacultatif(props: ComponentProps<typeof ChampTexte>) {
  const [ouvert, setOuvert] = useState(false);
  if (ouvert || props.value) return <ChampTexte autoFocus={ouvert} {...props} />;
  return (
    <button type="button" onClick={() => setOuvert(true)} className={`${boutonTexte} -ms-2`}>
      <Plus />
      {props.libelle}
    </button>
  );
}
