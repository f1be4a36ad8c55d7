/*
 * Turns marked-up text into React elements in three levels: the parsed text gives blocks, a block
 * gives lines or items, and these give spans. Parsing happens once per text, and the views below
 * only map the result. Keys are positions, which is enough because none of these views holds
 * state.
 */
import { Fragment, useMemo } from 'react';
import { parseRichText, type Block, type Span } from '../core/text/rich-text';

interface RichTextProps {
  text: string | null | undefined;
  className?: string;
  /**
   * Replaces the default colour and hover effect; the underline stays.
   */
  linkClassName?: string;
}

/** A text written by the office, with its small markup. */
export function RichText({
  text,
  className = '',
  linkClassName = 'text-blue transition-opacity hover:opacity-70',
}: RichTextProps) {
  const blocks = useMemo(() => parseRichText(text), [text]);
  return (
    <div className={className}>
      {blocks.map((block, rank) => (
        <BlockView key={rank} block={block} linkClassName={linkClassName} />
      ))}
    </div>
  );
}

function BlockView({ block, linkClassName }: { block: Block; linkClassName: string }) {
  const spans = (line: Span[]) => line.map((span, rank) => <SpanView key={rank} {...{ span, linkClassName }} />);
  switch (block.type) {
    case 'image':
      return (
        <img
          src={block.src}
          alt={block.alt}
          loading="lazy"
          className="mt-3 w-full max-w-xl rounded-control first:mt-0"
        />
      );
    // A break goes before every line but the first, so three lines get two breaks and none trails.
    case 'paragraph':
      return (
        <p className="mt-3 whitespace-pre-wrap first:mt-0">
          {block.lines.map((line, rank) => (
            <Fragment key={rank}>
              {rank > 0 && <br />}
              {spans(line)}
            </Fragment>
          ))}
        </p>
      );
    // Whatever is neither image nor paragraph is drawn as a list from its `items`, numbered unless
    // it is `bullets`. A new block type needs its own case above.
    default: {
      const List = block.type === 'bullets' ? 'ul' : 'ol';
      return (
        <List className={`mt-3 ps-6 first:mt-0 ${block.type === 'bullets' ? 'list-disc' : 'list-decimal'}`}>
          {block.items.map((item, rank) => (
            <li key={rank} className="whitespace-pre-wrap">
              {spans(item)}
            </li>
          ))}
        </List>
      );
    }
  }
}

function SpanView({ span, linkClassName }: { span: Span; linkClassName: string }) {
  if (span.type === 'link') {
    return (
      <a
        href={span.href}
        target="_blank"
        rel="noopener noreferrer"
        className={`break-words underline ${linkClassName}`}
      >
        {span.text}
      </a>
    );
  }
  // Plain text is returned as a string, which React escapes: a tag typed in it shows as
  // characters.
  return span.type === 'bold' ? <strong className="font-semibold">{span.text}</strong> : span.text;
}
