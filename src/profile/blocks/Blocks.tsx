import classes from '../Profile.module.css'
import type { PlacedBlock, ShownProfile } from './block.ts'

interface BlocksProps {
  blocks: readonly PlacedBlock[]
  column: PlacedBlock['column']
  isDesk: boolean
  shown: ShownProfile
}

/** Those of one column. Each stays the same part of the page on every width, so that it keeps what is typed there. */
export const Blocks = ({ blocks, column, isDesk, shown }: BlocksProps) =>
  blocks.map(
    (block, place) =>
      block.column === column && (
        // biome-ignore lint/suspicious/noArrayIndexKey: their order never changes
        <div key={place} className={classes.block} style={{ order: place + 1 }}>
          {(isDesk ? block.desk : block.phone)?.(shown)}
        </div>
      ),
  )
