import { Input } from '@mantine/core'
import { Choices, type ChoicesProps } from './Choices.tsx'

/** `Choices` as a field of a form, under its name. */
export const ChoiceField = <Value extends string | number | null>(props: ChoicesProps<Value>) => (
  <Input.Wrapper label={props.label} labelElement="div">
    <Choices {...props} />
  </Input.Wrapper>
)
