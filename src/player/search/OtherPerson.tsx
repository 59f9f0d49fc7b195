import { Button } from '@mantine/core'

/** Stands wherever the product took somebody for a player that it knows. */
export const OtherPerson = ({ onPress }: { onPress: () => void }) => (
  <Button variant="default" size="compact-sm" onClick={onPress}>
    Это другой человек
  </Button>
)
