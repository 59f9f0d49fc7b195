/*
 * Offers to found a family and leads through it in a dialog. Players who lack an email are asked
 * for one first; the others get a wizard of four steps for name and motto, emblem, seal and
 * preview. The wizard gathers the values step by step and sends them in a single createClan call
 * from the last step.
 */
import { Button, Group, Progress, Stack, Text, TextInput } from '@mantine/core'
import { type ReactNode, useState } from 'react'
import { refuseLength } from '@/core/forms/refuse-length.ts'
import { useLacksEmail } from '@/core/session/lacks-email.ts'
import { AddEmail, EMAIL_FIRST } from '@/core/sign-in/forms/AddEmail.tsx'
import { ClanEmblem } from '@/player/family/ClanEmblem.tsx'
import { CLAN_EMBLEM_IMAGES, CLAN_SEALS, type FamilyPicture } from '@/player/family/family.ts'
import type { ClanSystem } from '@/player/family/use-clan-system.ts'
import { useLasting } from '@/ui/dialogs/left.ts'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { useDialog } from '@/ui/dialogs/use-dialog.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PictureChoice } from '../head/PictureChoice.tsx'

/**
 * Both limits are inclusive and count the untrimmed text. ClanEditDialog uses them too, so
 * founding and editing stay in line.
 */
export const LONGEST_NAME = 30
export const LONGEST_MOTTO = 100

/** Offers the highest ranks a family of their own. */
export function CreateFamily({ system }: { system: ClanSystem }) {
  const dialog = useDialog('new family')
  const lacksEmail = useLacksEmail()
  return (
    <Card
      tone="accent"
      title="Создай свою Семью"
      caption="Как Дон, вы можете основать собственный клан"
      actions={<Button onClick={() => dialog.open()}>Создать клан</Button>}
    >
      <Modal opened={dialog.isOpen} onClose={dialog.close} title="Создание клана">
        {lacksEmail() ? (
          <Stack gap="lg">
            <Text>
              {EMAIL_FIRST.title}. {EMAIL_FIRST.caption}
            </Text>
            <AddEmail isFirst />
          </Stack>
        ) : (
          <Wizard system={system} onClose={dialog.close} />
        )}
      </Modal>
    </Card>
  )
}

/**
 * Must equal the number of entries in `steps`: it decides when the button creates instead of
 * moving on, and it scales the progress bar, 25 for step 1 and 100 for step 4.
 */
const STEPS = 4
/**
 * An id that is not in the list gives undefined, and the line under the pictures stays empty.
 */
const nameOf = (pictures: readonly FamilyPicture[], id: number) =>
  pictures.find((picture) => picture.id === id)?.name

function Wizard({ system, onClose }: { system: ClanSystem; onClose: () => void }) {
  // Each value has a key of its own, and two values must not share one. Steps count from 1.
  const [step, setStep] = useLasting('family step', 1)
  const [name, setName] = useLasting('family name', '')
  const [motto, setMotto] = useLasting('family motto', '')
  const [emblem, setEmblem] = useLasting('family emblem', 1)
  const [seal, setSeal] = useLasting('family seal', 1)
  // Plain state, unlike the values above: it concerns only the request under way and starts as
  // false whenever the wizard mounts.
  const [isCreating, setIsCreating] = useState(false)

  const create = async () => {
    setIsCreating(true)
    const description = motto.trim() || null
    // The dialog closes only on a truthy result. Otherwise the wizard stays on the last step with
    // its values, and the button is freed for another try. A motto of spaces only is sent as null.
    if (await system.createClan({ name: name.trim(), description, emblem_id: emblem, seal_id: seal }))
      onClose()
    setIsCreating(false)
  }
  // Rebuilt on each render so that the contents show the current values; only the chosen step's
  // content is put on the page.
  const steps: [heading: string, next: string, content: ReactNode][] = [
    [
      'Дайте имя своей семье',
      'Далее: Выбрать герб',
      <>
        <TextInput
          label="Название клана"
          placeholder="Введите название..."
          data-autofocus
          error={refuseLength(name, LONGEST_NAME)}
          description={`${name.length}/${LONGEST_NAME}`}
          value={name}
          onChange={(event) => setName(event.currentTarget.value)}
        />
        <TextInput
          label="Описание (опционально)"
          placeholder="Девиз или описание..."
          error={refuseLength(motto, LONGEST_MOTTO)}
          value={motto}
          onChange={(event) => setMotto(event.currentTarget.value)}
        />
      </>,
    ],
    [
      'Выберите герб семьи',
      'Далее',
      <>
        <PictureChoice
          label="Герб"
          pictures={CLAN_EMBLEM_IMAGES}
          value={emblem}
          onChange={setEmblem}
          columns={5}
        />
        <Text ta="center">{nameOf(CLAN_EMBLEM_IMAGES, emblem)}</Text>
      </>,
    ],
    [
      'Выберите печать семьи',
      'Предпросмотр',
      <>
        <PictureChoice
          label="Печать"
          pictures={CLAN_SEALS}
          value={seal}
          onChange={setSeal}
          columns={5}
          isRound
        />
        <Text ta="center">{nameOf(CLAN_SEALS, seal)}</Text>
      </>,
    ],
    [
      'Ваш клан готов!',
      'Создать',
      <Stack key="result" align="center" py="lg">
        <ClanEmblem emblemId={emblem} sealId={seal} clanName={name.trim()} size="lg" />
        {motto.trim() && <Text c="dimmed">"{motto.trim()}"</Text>}
      </Stack>,
    ],
  ]
  // Step 1 reads steps[0]. The empty fallback keeps the destructuring from throwing if the step
  // lies outside the list.
  const [heading, next, content] = steps[step - 1] ?? []
  // The button checks name and motto on every step, not just the first. Since raw lengths count,
  // 29 letters with two spaces after them make 31 and block it, though the trimmed name would fit.
  return (
    <Stack gap="lg">
      <div>
        <Text c="dimmed" size="sm" mb="xs">
          Шаг {step} из {STEPS}
        </Text>
        <Progress value={(100 * step) / STEPS} aria-label="Шаги" />
      </div>
      <Text fw={700}>{heading}</Text>
      {content}
      <Group justify="flex-end" gap="sm">
        {step > 1 && (
          <Button variant="default" disabled={isCreating} onClick={() => setStep(step - 1)}>
            Назад
          </Button>
        )}
        <Button
          disabled={!name.trim() || name.length > LONGEST_NAME || motto.length > LONGEST_MOTTO}
          loading={isCreating}
          onClick={step < STEPS ? () => setStep(step + 1) : create}
        >
          {next}
        </Button>
      </Group>
    </Stack>
  )
}
