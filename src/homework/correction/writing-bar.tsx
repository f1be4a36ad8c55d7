/*
 * Offers the buttons that change the look of one text mark, either alone or in a bar that adds
 * ready remarks, deleting and finishing. The mark belongs to the caller: a press reads the present
 * `text`, works out the new value and reports it through `format`, and the buttons show it once a
 * new `text` comes back. The only state held here is whether the second row of tools is open.
 */
import { AArrowDown, AArrowUp, Bold, Ellipsis, Italic, Trash2, Underline } from 'lucide-react';
import { useState, type ReactNode } from 'react';
import { boutonTexte, puce } from '../../ui/classes';
import { BoutonIcone } from '../../ui/tools';
import type { PartStyle, TextFormat, TextMark } from '../marks/mark';
import { CORRECTION_COLORS, CORRECTION_STAMPS, TEXT_FONT_FAMILIES, TEXT_FONT_SIZES } from '../marks/tools';
import type { CorrectionToolTexts } from './correction-tool-texts';

interface Props {
  t: CorrectionToolTexts;
  text: TextMark;
  /**
   * Gets only the property that was changed, such as `{ underline: true }`.
   */
  format: (look: PartStyle) => void;
}

/** A step of the list up or down; beyond its ends the size goes on by quarters. */
function sizeStep(size: number, direction: 1 | -1): number {
  // Searched in the direction of travel, so the first hit is the nearest step, also from a size
  // between two steps. `toReversed` copies, which leaves the shared list in its order.
  const sizes = direction > 0 ? TEXT_FONT_SIZES : TEXT_FONT_SIZES.toReversed();
  // Without a further step, 40 goes up to 50 or down to 30. It never falls below 8: from 9 a
  // quarter less would round to 7, and 8 is taken.
  return sizes.find((step) => (step - size) * direction > 0) ?? Math.max(8, Math.round(size * (1 + direction / 4)));
}

/** The look of the chosen text. */
export function TextTools({ t, text, format, children }: Props & { children?: ReactNode }) {
  const [more, setMore] = useState(false);
  // The props of a button that switches one property between two values. Whatever is not `on`, a
  // missing value included, counts as off: a `fontWeight` of "bold" sends "normal", and anything
  // else sends "bold". The type parameter ties both values to the property they are for.
  const switched = <K extends keyof TextFormat>(key: K, on: TextFormat[K], off: TextFormat[K]) => ({
    'aria-pressed': text[key] === on,
    onClick: () => format({ [key]: text[key] === on ? off : on }),
  });
  // The ids of the colours and fonts are both what goes into the mark and the CSS value of the
  // button's own preview, so a new entry in those lists needs an id that works as both.
  return (
    <div className="min-w-0 flex-1">
      <div className="flex items-center *:aria-pressed:bg-blue-soft *:aria-pressed:text-blue">
        {children}
        <BoutonIcone
          icone={AArrowDown}
          title={t.smaller}
          onClick={() => format({ fontSize: sizeStep(text.fontSize, -1) })}
        />
        <BoutonIcone
          icone={AArrowUp}
          title={t.larger}
          onClick={() => format({ fontSize: sizeStep(text.fontSize, 1) })}
        />
        <BoutonIcone icone={Bold} title={t.fmtBold} {...switched('fontWeight', 'bold', 'normal')} />
        <BoutonIcone icone={Ellipsis} title={t.fmtLabel} aria-expanded={more} onClick={() => setMore(!more)} />
      </div>
      {more && (
        <div className="flex flex-wrap items-center gap-1 p-2 *:aria-pressed:bg-blue-soft *:aria-pressed:text-blue">
          <BoutonIcone icone={Italic} title={t.fmtItalic} {...switched('fontStyle', 'italic', 'normal')} />
          <BoutonIcone icone={Underline} title={t.fmtUnderline} {...switched('underline', true, false)} />
          {CORRECTION_COLORS.map(({ id, label }) => (
            <button
              key={id}
              type="button"
              title={label}
              onClick={() => format({ fill: id })}
              className="grid size-11 place-items-center"
            >
              <span style={{ background: id }} className="size-7 rounded-full" />
            </button>
          ))}
          {TEXT_FONT_FAMILIES.map(({ id, label }) => (
            <button
              key={id}
              type="button"
              aria-pressed={text.fontFamily === id}
              onClick={() => format({ fontFamily: id })}
              style={{ fontFamily: id }}
              className={puce}
            >
              {label}
            </button>
          ))}
        </div>
      )}
    </div>
  );
}

interface WritingProps extends Props {
  remove: () => void;
  /**
   * Gets the words of the remark exactly as the list has them.
   */
  stamp: (text: string) => void;
  done: () => void;
}

/** In place of the tools while a text is written, above the keyboard. */
export function WritingBar({ remove, stamp, done, ...look }: WritingProps) {
  // `look` is all of `Props`, so a property added there reaches `TextTools` without a change here.
  const { t, text } = look;
  // The mouse event is stopped on the outer element, where those of all the buttons inside arrive;
  // their clicks still follow. The remarks are offered only for a text made with the comment tool,
  // and their row runs from right to left whatever the language of the app.
  return (
    // A tap on a button must not close the keyboard.
    <div
      onMouseDown={(e) => e.preventDefault()}
      className="border-t border-line bg-surface pb-[env(safe-area-inset-bottom)]"
    >
      {text.customTool === 'comment' && (
        <div lang="ar" dir="rtl" className="flex gap-2 overflow-x-auto px-2 pt-2">
          {CORRECTION_STAMPS.map((remark) => (
            <button key={remark} type="button" onClick={() => stamp(remark)} className={`${puce} shrink-0`}>
              {remark}
            </button>
          ))}
        </div>
      )}
      <div className="flex items-start justify-between px-1">
        <TextTools {...look}>
          <BoutonIcone icone={Trash2} title={t.deleteSelected} onClick={remove} />
        </TextTools>
        <button type="button" onClick={done} className={`${boutonTexte} px-4`}>
          {t.done}
        </button>
      </div>
    </div>
  );
}
