/*
 * Four pickers for the table's look, which differ only in options, label, columns and picture;
 * choice and callback pass straight through to OptionTiles.
 */
import { PlayingCard } from '../playing-cards/PlayingCard.tsx'
import { CARD_BACKS, CARD_STYLES, TABLE_GLOW_STYLES, TABLE_THEMES } from '../themes.ts'
import { CardStylePreview } from './CardStylePreview.tsx'
import classes from './Look.module.css'
import { OptionTiles } from './OptionTiles.tsx'

interface PickerProps {
  selected: string
  onChange: (id: string) => void
}

/**
 * Appending cc makes the colour 80% opaque at the far end, which works only for colours written as
 * six hex digits.
 */
export const TableThemePicker = (props: PickerProps) => (
  <OptionTiles {...props} label="Дизайн стола" options={TABLE_THEMES} columns={3}>
    {({ color }) => (
      <i
        className={classes.swatch}
        style={{ background: `linear-gradient(135deg, ${color}, ${color}cc)` }}
        aria-hidden
      />
    )}
  </OptionTiles>
)

/**
 * An attribute set to false would still be written out as "false", so undefined is used to omit
 * data-off for real glows. The option 'none' gets a faint white instead of its preview.
 */
export const TableGlowStylePicker = (props: PickerProps) => (
  <OptionTiles {...props} label="Подсветка стола" options={TABLE_GLOW_STYLES} columns={2}>
    {({ id, preview }) => (
      <i
        className={classes.glow}
        style={{ '--glow': id === 'none' ? '#ffffff30' : preview } as React.CSSProperties}
        data-off={id === 'none' || undefined}
        aria-hidden
      />
    )}
  </OptionTiles>
)

export const CardBackPicker = (props: PickerProps) => (
  <OptionTiles {...props} label="Рубашка карт" options={CARD_BACKS} columns={3}>
    {(back) => (
      <span className={classes.cards} aria-hidden>
        <PlayingCard back={back} size="showdown" />
      </span>
    )}
  </OptionTiles>
)

/**
 * The preview looks its print up by id, so the ids here must be of type CardStyleId.
 */
export const CardStylePicker = (props: PickerProps) => (
  <OptionTiles {...props} label="Стиль карт" options={CARD_STYLES} columns={2}>
    {({ id }) => <CardStylePreview id={id} />}
  </OptionTiles>
)
