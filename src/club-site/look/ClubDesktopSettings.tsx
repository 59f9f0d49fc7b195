/*
 * Puts all the desktop settings of a club under one save button, split into tabs. One form object
 * is made from the club and its stored content and handed to each tab, so a single submit sends
 * what was changed in several of them. Above the form stands the address of the club's page, ready
 * for copying; it is no part of what gets saved.
 */
import { Stack } from '@mantine/core'
import { useState } from 'react'
import { getClubPageAddress } from '@/club/club-address.ts'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { CopyField } from '@/ui/copying/CopyField.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { HOUSE_COLOUR } from '@/ui/theme/colour.ts'
import type { ContentSectionProps } from '../content/sections.ts'
import { AppearanceFields } from './AppearanceFields.tsx'
import { HeroFields } from './HeroFields.tsx'
import { NavigationFields } from './NavigationFields.tsx'
import { AdvancedFields, SocialFields } from './OtherFields.tsx'
import { StyleFields } from './StyleFields.tsx'
import { useLookForm } from './use-look-form.ts'

/** How the club's site looks at a desk. All parts are one form: changing between them loses nothing. */
export default function ClubDesktopSettings({ club, store }: ContentSectionProps) {
  // Has to be the id of one of the tabs below.
  const [tab, setTab] = useState('hero')
  // Made here, above the tabs, so that the values don't depend on which tab is shown. A tab with a
  // form of its own would save apart from the others.
  const form = useLookForm(club, store)
  // Saving stays blocked until something differs. An empty primary_color falls back to the house
  // colour as well, because || also skips an empty text.
  return (
    <Stack gap="lg">
      <CopyField label="Десктоп-версия" value={getClubPageAddress(club, location)} done="Скопировано" />
      <SubmitForm
        form={form}
        action="Сохранить настройки десктопа"
        busyAction="Сохранение..."
        isBlocked={!form.isChanged}
      >
        <PanelTabs
          label="Настройки десктопа"
          value={tab}
          onChange={setTab}
          tabs={[
            { id: 'hero', label: 'Герой', content: <HeroFields form={form} clubId={club.id} /> },
            {
              id: 'appearance',
              label: 'Внешний вид',
              content: <AppearanceFields form={form} brand={club.primary_color || HOUSE_COLOUR} />,
            },
            { id: 'navigation', label: 'Навигация', content: <NavigationFields form={form} /> },
            { id: 'social', label: 'Соцсети', content: <SocialFields form={form} /> },
            { id: 'advanced', label: 'Расширенные', content: <AdvancedFields form={form} /> },
            { id: 'style', label: 'Стиль EPT', content: <StyleFields form={form} /> },
          ]}
        />
      </SubmitForm>
    </Stack>
  )
}
