import { Text } from '@mantine/core'

interface NameApartProps {
  name: string
  /** What tells him from others of his name. */
  apart: string | undefined
}

export const NameApart = ({ name, apart }: NameApartProps) => (
  <>
    {name}
    {apart && (
      <Text component="small" display="block" size="sm" c="dimmed">
        {apart}
      </Text>
    )}
  </>
)
