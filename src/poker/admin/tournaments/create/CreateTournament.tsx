/*
 * Offers the button that opens the creation dialog, and owns the form that its four tabs fill in.
 * On submit the form is checked, a planned start is confirmed, and the record goes to the server
 * together with its blind levels in one call. The form and the current tab live in this component
 * rather than in the dialog, which is why closing the dialog keeps both. They return to their
 * beginnings only after a tournament was stored.
 */
import { Button, Modal } from '@mantine/core'
import { useWindowEvent } from '@mantine/hooks'
import { Plus } from 'lucide-react'
import { useState } from 'react'
import { backendClient } from '@/core/backend/backend-client.ts'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { useInAddress } from '@/core/site/in-address.ts'
import { unwrap } from '@/core/writing/write.ts'
import { confirmDate } from '@/tournament/record/confirm-start.tsx'
import { EditorDialog } from '@/ui/dialogs/EditorDialog.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { HELD_TOURNAMENTS } from '../queries.ts'
import { OnlineBlindStructureEditor } from '../structure/OnlineBlindStructureEditor.tsx'
import { BasicTab } from './BasicTab.tsx'
import classes from './CreateTournament.module.css'
import { PrizesTab } from './PrizesTab.tsx'
import { SettingsTab } from './SettingsTab.tsx'
import { checkTournament, findWrongTab, NEW_TOURNAMENT, toRecord } from './tournament-form.ts'

/** The button and its dialog, which keeps what was typed until a tournament was created, also while it is closed. */
export function CreateTournament() {
  // Null means closed. The button sets the value to 'tournament', but any value that isn't null
  // opens the dialog.
  const dialog = useInAddress('create')
  // The ids must match those given to `PanelTabs` below and those that `findWrongTab` returns.
  const [tab, setTab] = useState<string>('basic')
  const form = useSubmitForm({
    stored: NEW_TOURNAMENT,
    validate: checkTournament,
    // Without a planned start there is no date to confirm, so the answer is true at once.
    // Otherwise the start is passed on under the name `start_time`, which `confirmDate` expects.
    ask: (_, { name, scheduled_start_at: start }) =>
      !start || confirmDate({ name, start_time: start }, 'Создать турнир'),
    // Without the form's id: what was corrected while it was stored is another tournament, since nobody can change one.
    submit: (_, values) => unwrap(backendClient.rpc('create_online_tournament', toRecord(values))),
    reloads: [HELD_TOURNAMENTS],
    done: 'Турнир создан со структурой блайндов',
    failed: 'Ошибка создания турнира',
    isFleeting: true,
    // The wrong field may lie on a tab that isn't showing, so the dialog moves to the first one
    // with an error. With no name and no levels that is 'basic', not 'structure'.
    onInvalid: (errors) => setTab(findWrongTab(errors)),
    // `NEW_TOURNAMENT` holds every field, so setting it replaces all that was typed, the levels
    // included. Without this the next tournament would begin with the values of the last one.
    onStored() {
      setTab('basic')
      form.set(NEW_TOURNAMENT)
    },
    onDone: dialog.close,
  })
  // Cancelling this event makes the browser ask before the page is left or reloaded. It happens
  // only while the dialog is open and something differs from the stored values.
  useWindowEvent('beforeunload', (event) => {
    if (dialog.value && form.isChanged) event.preventDefault()
  })
  // The structure tab gets its levels, the duration for added levels and its error from the form,
  // and hands back whole new lists through `form.set`.
  const { values } = form
  return (
    <>
      <Button leftSection={<Plus size={18} />} onClick={() => dialog.open('tournament')}>
        Создать
      </Button>
      <Modal.Stack>
        <EditorDialog
          opened={dialog.value !== null}
          onClose={dialog.close}
          size="56rem"
          title="Создать онлайн турнир"
          text="Полная настройка турнира с структурой блайндов"
        >
          <SubmitForm form={form} action="Создать турнир" onCancel={dialog.close}>
            <PanelTabs
              label="Настройки турнира"
              value={tab}
              onChange={setTab}
              panelClass={classes.panel}
              tabs={[
                { id: 'basic', label: 'Основное', content: <BasicTab form={form} /> },
                { id: 'settings', label: 'Настройки', content: <SettingsTab form={form} /> },
                {
                  id: 'structure',
                  label: 'Структура',
                  content: (
                    <>
                      <SectionHeading
                        level={3}
                        title="Структура блайндов"
                        caption="Настройте уровни блайндов для турнира. Выберите шаблон или создайте свою структуру."
                      />
                      <OnlineBlindStructureEditor
                        blindLevels={values.levels}
                        onBlindLevelsChange={(levels) => form.set({ levels })}
                        levelDuration={values.level_duration}
                        error={form.errors.levels}
                      />
                    </>
                  ),
                },
                { id: 'prizes', label: 'Призы', content: <PrizesTab form={form} /> },
              ]}
            />
          </SubmitForm>
        </EditorDialog>
      </Modal.Stack>
    </>
  )
}
