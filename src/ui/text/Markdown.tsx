import { lazy, Suspense } from 'react'
import { WaitingRows } from '../feedback/States.tsx'
import { linkInMarkdown } from './addresses.ts'
import classes from './Prose.module.css'
import { safeLink } from './safe-link.ts'

const Formatted = lazy(() => import('react-markdown'))

/** Lines such as `| Взнос | 1000 ₽ |`. */
const TABLE = /((?:^[ \t]*\|.*\|[ \t]*(?:\n|$))+)/m
/** What other editors put below a table's head. */
const RULE = /^[ \t]*[|:-][\s|:-]*\n/gm
/** From one line to the next; one that is written as `\|` is text. */
const CELL = /\|((?:\\\||[^|])*)(?=\|)/g

interface TextProps {
  children: string
}

/** A text typed in Markdown, with its tables; HTML in it stays text. */
export const Markdown = ({ children }: TextProps) => (
  <Suspense fallback={<WaitingRows count={3} />}>
    {/* What a browser has translated can't be changed, so another text comes in its place. */}
    <div key={children} translate="yes" className={classes.prose}>
      {children.split(TABLE).map((part, index) => {
        const Part = index % 2 ? Table : Passage
        // biome-ignore lint/suspicious/noArrayIndexKey: parts of one text
        return <Part key={index}>{part}</Part>
      })}
    </div>
  </Suspense>
)

/** Whoever indents a paragraph means no program code. */
function readIndented(this: { data(): object }) {
  Object.assign(this.data(), { micromarkExtensions: [{ disable: { null: ['codeIndented'] } }] })
}

const Passage = ({ children }: TextProps) => (
  <Formatted
    remarkPlugins={[readIndented]}
    urlTransform={(address) => safeLink(address, location.href)}
    components={{
      // The page has a title of its own.
      h1: 'h2',
      a: ({ href, title, children }) => (
        <a href={href} title={title} target="_blank" rel="noopener noreferrer">
          {children}
        </a>
      ),
    }}
  >
    {linkInMarkdown(children)
      // Lines to be filled in by hand would make bold what lies between them.
      .replace(
        /(^|[^\p{L}_])(_{2,})(?![\p{L}\p{N}_])/gu,
        (_, before, line) => before + line.replaceAll('_', '\\_'),
      )
      // Two blanks let a line end where it was typed to end.
      .replaceAll('\n', '  \n')}
  </Formatted>
)

function Table({ children }: TextProps) {
  const rows = children.replace(RULE, '').trim().split('\n')
  return (
    <table>
      <tbody>
        {rows.map((row, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: rows may say the same
          <tr key={place}>
            {Array.from(row.matchAll(CELL), ([, cell = ''], column) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: and so may cells
              <td key={column}>
                <Passage>{cell.trim().replaceAll('<br>', '\n\n')}</Passage>
              </td>
            ))}
          </tr>
        ))}
      </tbody>
    </table>
  )
}
