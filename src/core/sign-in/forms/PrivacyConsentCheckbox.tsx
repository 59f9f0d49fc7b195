/*
 * Draws the consent as a controlled checkbox: it holds no state, and the form around it keeps the
 * value and blocks its own submit until it is true. The id is fixed, so a page has room for only
 * one.
 */
import { Anchor, Checkbox } from '@mantine/core'

interface PrivacyConsentCheckboxProps {
  checked: boolean
  onCheckedChange: (checked: boolean) => void
  disabled?: boolean
  className?: string
}

/** The consent that comes before every new account. Its documents open beside the half-filled form. */
export const PrivacyConsentCheckbox = ({
  checked,
  onCheckedChange,
  disabled,
  className,
}: PrivacyConsentCheckboxProps) => (
  <Checkbox
    id="privacy-consent"
    required
    className={className}
    checked={checked}
    disabled={disabled}
    onChange={(event) => onCheckedChange(event.currentTarget.checked)}
    label={
      <>
        Я согласен с <Document address="/privacy">Политикой конфиденциальности</Document> и{' '}
        <Document address="/terms">Договором оферты</Document>, даю согласие на обработку персональных данных
      </>
    }
  />
)

/**
 * Within this module the name hides the browser's global `Document` type.
 */
const Document = ({ address, children }: { address: string; children: string }) => (
  <Anchor href={address} target="_blank" rel="noopener" inherit underline="always">
    {children}
  </Anchor>
)
