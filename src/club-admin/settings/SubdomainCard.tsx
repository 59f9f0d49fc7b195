/*
 * Lets a club's subdomain be changed in a card with a one-field form. Typed text passes through
 * cleanSubdomain before it enters the form, validateSubdomain judges it, and submitting gives
 * saveSubdomain both the stored and the new value. The answer to that write goes to tellOutcome,
 * which words the success message. While the value is filled in and has no error, the addresses
 * built from it are listed under the field.
 */
import { Anchor, TextInput } from '@mantine/core'
import { Check } from 'lucide-react'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { USER_CLUB_KEY } from '@/core/session/club-role.ts'
import { PLATFORM_DOMAIN, PORTAL_DOMAIN } from '@/core/site/settings.ts'
import { getClubAddresses } from '@/core/site/site-mode.ts'
import { cleanSubdomain, validateSubdomain } from '@/core/site/subdomain.ts'
import { Card } from '@/ui/Card.tsx'
import type { Club } from '../club-context.tsx'
import { type Addresses, saveSubdomain } from './actions.ts'
import classes from './ClubSettingsTab.module.css'

/**
 * The order of the checks matters: an empty subdomain means removal whatever `addresses` says, so
 * it is handled before the sentences that speak of a saved one.
 */
function tellOutcome(addresses: Addresses, subdomain: string) {
  if (!subdomain) return 'Поддомен удалён'
  if (addresses === 'by hand') return 'Поддомен сохранён, но SSL может потребовать ручной настройки'
  const saved = `Поддомен ${subdomain}.${PORTAL_DOMAIN} сохранён`
  // With `chess` and 'ready' the message is the base sentence about chess plus the SSL clause; any
  // value left besides 'ready' gives the base sentence alone.
  return addresses === 'ready' ? `${saved}, SSL настраивается автоматически` : saved
}

/** The name under which the club's own site is found. */
export function SubdomainCard({ club }: { club: Club }) {
  // A missing subdomain becomes a string, so the input stays controlled and the comparison with
  // the form's value below holds.
  const stored = club.subdomain ?? ''
  const form = useSubmitForm({
    stored: { subdomain: stored },
    validate: { subdomain: validateSubdomain },
    submit: (_, { subdomain }) => saveSubdomain(club.id, stored, subdomain),
    reloads: [USER_CLUB_KEY],
    done: (addresses, { subdomain }) => tellOutcome(addresses, subdomain),
    failed: 'Ошибка при сохранении поддомена',
  })
  const { subdomain } = form.values
  // An address typed but not yet saved is a preview, so it is shown as plain text; it becomes a
  // link once the value equals the stored one.
  const isStored = subdomain === stored
  return (
    <Card
      title="Поддомен клуба"
      caption={`Адреса на ${PORTAL_DOMAIN} и ${PLATFORM_DOMAIN} с автоматическим SSL`}
    >
      <SubmitForm form={form} action="Сохранить поддомен" isBlocked={!form.isChanged}>
        <TextInput
          label="Адрес поддомена"
          placeholder="myclub"
          autoCapitalize="none"
          autoComplete="off"
          spellCheck={false}
          rightSection={`.${PORTAL_DOMAIN}`}
          rightSectionWidth="auto"
          classNames={{ section: classes.domain }}
          {...form.field('subdomain')}
          onChange={(event) => form.set({ subdomain: cleanSubdomain(event.currentTarget.value) })}
        />
        {subdomain && !form.errors.subdomain && (
          <ul className={classes.addresses}>
            {getClubAddresses(subdomain).map((address) => (
              <li key={address}>
                <Check size={16} aria-hidden />
                {isStored ? (
                  <Anchor href={address} target="_blank">
                    {address.replace(/^https?:\/\//, '')}
                  </Anchor>
                ) : (
                  address.replace(/^https?:\/\//, '')
                )}
              </li>
            ))}
          </ul>
        )}
      </SubmitForm>
    </Card>
  )
}
