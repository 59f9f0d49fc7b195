import { Anchor } from '@mantine/core'
import { splitAtAddresses } from './addresses.ts'

/** What somebody has typed as plain text: its addresses can be pressed, and a long one pushes no phone's page sideways. */
export const TypedText = ({ children }: { children: string }) => (
  // What a browser has translated can't be changed, so another text comes in its place.
  <span key={children} style={{ overflowWrap: 'anywhere' }}>
    {splitAtAddresses(children).map((part, index) =>
      index % 2 ? (
        // biome-ignore lint/suspicious/noArrayIndexKey: the same address may stand there twice
        <Anchor key={index} href={part} target="_blank" rel="noopener noreferrer" inherit>
          {part}
        </Anchor>
      ) : (
        part
      ),
    )}
  </span>
)
