import { Progress, Textarea, TextInput, type TextInputProps } from '@mantine/core'

interface CountedInputProps extends Omit<TextInputProps, 'value' | 'onChange' | 'ref'> {
  value: string
  onChange: (event: { currentTarget: { value: string } }) => void
  /** How long the text should be at most; a form's `counted` refuses a longer one, too. */
  limit: number
  /** Where the text is read. */
  hint?: string
  rows?: number
}

const colourOf = (share: number) => (share < 50 ? 'gray' : share < 80 ? 'accent' : 'danger')

/** A text whose length matters, with how much of its room is used. */
export function CountedInput({ limit, hint, rows, value, label, ...input }: CountedInputProps) {
  const share = Math.round((100 * value.length) / limit)
  const shared = {
    ...input,
    value,
    label: (
      <>
        {label}{' '}
        <span className="figures">
          {value.length}/{limit}
        </span>
      </>
    ),
    description: (
      <>
        <Progress.Root component="span" display="flex" size="xs" aria-hidden>
          <Progress.Section component="span" value={Math.min(share, 100)} color={colourOf(share)} />
        </Progress.Root>
        {share > 100 && !input.error ? `Рекомендуется до ${limit} символов` : hint}
      </>
    ),
    inputWrapperOrder: ['label' as const, 'input' as const, 'description' as const, 'error' as const],
  }
  return rows ? <Textarea {...(shared as object)} rows={rows} /> : <TextInput {...shared} />
}
