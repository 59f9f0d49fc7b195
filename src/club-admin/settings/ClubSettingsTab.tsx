/*
 * Lets a club's profile, visibility, addresses and existence be changed, each on a card of its
 * own. Profile and visibility both write through updateClub and then reload USER_CLUB_KEY, while
 * the deletion ends by leaving the page. The cards tell the owner from a platform administrator
 * with useIsOwn, because the administrator gets an extra question before hiding a club, another
 * form of the deletion question and another page afterwards.
 */
import { Anchor, Button, Loader, Stack, Switch, Textarea, TextInput } from '@mantine/core'
import { Trash2 } from 'lucide-react'
import { useState } from 'react'
import { updateClub } from '@/club/update-club.ts'
import { ClubCustomDomainCard } from '@/club-site/addresses/ClubCustomDomainCard.tsx'
import { ClubSubdomainCard } from '@/club-site/addresses/ClubSubdomainCard.tsx'
import { SubmitForm } from '@/core/forms/SubmitForm.tsx'
import { useInstantForm } from '@/core/forms/use-instant-form.ts'
import { useSubmitForm } from '@/core/forms/use-submit-form.ts'
import { USER_CLUB_KEY } from '@/core/session/club-role.ts'
import { useAuth } from '@/core/session/session.tsx'
import { PLATFORM_DOMAIN, PORTAL_DOMAIN } from '@/core/site/settings.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { failureText } from '@/core/writing/write.ts'
import { toast } from '@/ui/feedback/toast.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import type { Club } from '../club-context.tsx'
import type { ClubPanel } from '../panel.ts'
import { deleteClub } from './actions.ts'
import { askToDelete, askToHide } from './ask-to-delete.tsx'
import classes from './ClubSettingsTab.module.css'

/** What only the owner decides: the club's name, whether strangers see it, its address, and its end. */
export default function ClubSettingsTab({ club, openTab }: ClubPanel) {
  return (
    <Stack gap="lg">
      <SectionHeading level={1} title="Настройки клуба" caption="Профиль и управление" />
      <ProfileCard club={club} openTab={openTab} />
      <PublicationCard club={club} />
      <ClubSubdomainCard
        club={club}
        title="Поддомен клуба"
        caption={`Адреса на ${PORTAL_DOMAIN} и ${PLATFORM_DOMAIN} с автоматическим SSL`}
      />
      <ClubCustomDomainCard club={club} />
      <DeletionCard club={club} />
    </Stack>
  )
}

/**
 * Edits the name and description together and saves them on submit. The button stays blocked until
 * something differs from the stored values.
 */
function ProfileCard({ club, openTab }: Pick<ClubPanel, 'club' | 'openTab'>) {
  // A missing description is stored as null but edited as an empty string, so it is converted here
  // and back again in submit.
  const form = useSubmitForm({
    stored: { name: club.name, description: club.description ?? '' },
    validate: { name: (name) => (name.trim() ? null : 'Введите название клуба') },
    // Trimming matches the validation, which refuses a name made of spaces. A description of
    // spaces alone becomes null.
    submit: (_, { name, description }) =>
      updateClub(club.id, { name: name.trim(), description: description.trim() || null }),
    reloads: [USER_CLUB_KEY],
    done: 'Настройки сохранены',
    failed: 'Ошибка при сохранении',
  })
  return (
    <Card
      title="Основная информация"
      caption={
        <span>
          Настройки профиля вашего клуба. Логотип, контакты и фото — в разделе{' '}
          <Anchor component="button" type="button" onClick={() => openTab.open('content')}>
            «Контент»
          </Anchor>
        </span>
      }
    >
      <SubmitForm form={form} action="Сохранить" isBlocked={!form.isChanged}>
        <TextInput label="Название клуба" placeholder="Название" {...form.field('name', 50)} />
        <Textarea
          label="Описание"
          placeholder="Расскажите о вашем клубе…"
          rows={4}
          {...form.field('description', 500)}
        />
      </SubmitForm>
    </Card>
  )
}

const VISIBILITY = {
  open: {
    title: 'Клуб опубликован',
    text: 'Ваш клуб, турниры и рейтинг видны на публичной платформе-агрегаторе. Новые игроки смогут вас найти.',
  },
  hidden: {
    title: 'Клуб скрыт',
    text: 'Клуб работает в приватном режиме. Только участники с прямой ссылкой имеют доступ.',
  },
  barred: {
    title: 'Клуб скрыт',
    text: 'Клуб скрыл администратор платформы, и показать его снова может только он. Участникам клуб открыт.',
  },
}

/** Not for the platform's administrator, who opens the panels of all clubs. */
const useIsOwn = (club: Club) => useAuth().user?.id === club.owner_id

/**
 * Switches the club's visibility without a save button. The switch goes through change, which may
 * ask first, and only then reaches the form's own onChange.
 */
function PublicationCard({ club }: { club: Club }) {
  const form = useInstantForm({
    stored: { is_public: club.is_public },
    // Here change holds the form's changed fields, not the function of the same name below.
    submit: (change) => updateClub(club.id, change),
    reloads: [USER_CLUB_KEY],
    done: ({ is_public }) => (is_public ? 'Клуб опубликован в агрегаторе' : 'Клуб скрыт из агрегатора'),
    failed: 'Ошибка при изменении видимости',
  })
  const { isAdmin } = useAuth()
  const isOwn = useIsOwn(club)
  // The form's value comes first, so the text follows the switch. With is_public false, is_barred
  // decides between the administrator's ban and the owner's own choice; with is_public true,
  // is_barred has no effect on the text.
  const { title, text } = VISIBILITY[form.values.is_public ? 'open' : club.is_barred ? 'barred' : 'hidden']
  // The form's handler is taken out of the spread props because change has to stand before it.
  const { onChange, ...field } = form.field('is_public')
  const [isAsking, setIsAsking] = useState(false)
  // Receives the wanted state, not the current one: true publishes, false hides.
  const change = async (isPublic: boolean) => {
    // Publishing needs no question, nor does an owner who hides their own club. What remains is
    // somebody else hiding it, who has to answer askToHide first.
    if (isPublic || isOwn) return onChange(isPublic)
    setIsAsking(true)
    // A failure becomes a toast, and the void makes the result undefined. The code below therefore
    // goes on as after a refusal: the loader is cleared and the club stays as it was.
    const isWanted = await askToHide(club).catch((error) => void toast.error(failureText(error)))
    setIsAsking(false)
    // A refusal never reaches the form, so nothing is written.
    if (isWanted) onChange(isPublic)
  }
  return (
    <Card title="Публикация в агрегатор" caption="Видимость клуба на публичной афише">
      <Switch
        label={title}
        description={text}
        labelPosition="left"
        disabled={club.is_barred && !isAdmin}
        classNames={{ body: classes.switch }}
        {...field}
        thumbIcon={isAsking && <Loader size={12} />}
        onChange={(event) => change(event.currentTarget.checked)}
      />
    </Card>
  )
}

/**
 * Deletes the club after a confirmation and then leaves the panel, which has no club to show any
 * more.
 */
function DeletionCard({ club }: { club: Club }) {
  const isOwn = useIsOwn(club)
  // The && keeps the order: deleteClub runs only after a truthy answer. A refusal passes through
  // as a falsy result, which gives no success text and no redirect. For the same reason deleteClub
  // has to resolve to something truthy when it succeeds.
  const [remove, isRemoving] = useWrite(
    async () => (await askToDelete(club, isOwn)) && (await deleteClub(club.id)),
    { done: (isGone) => (isGone ? 'Клуб удалён' : undefined), failed: 'Ошибка при удалении клуба' },
  )
  // An owner goes to the start page, anybody else back to the administration. A refused or failed
  // deletion has to give a falsy result here, or the page would be left with the club still there.
  const handleDelete = async () => {
    // The whole application forgets the club with its page.
    if (await remove()) location.assign(isOwn ? '/' : '/admin')
  }
  return (
    <Card
      title="Опасная зона"
      caption="Необратимые действия"
      tone="danger"
      footer={
        <Button
          color="danger"
          variant="light"
          leftSection={<Trash2 size={18} />}
          loading={isRemoving}
          onClick={handleDelete}
        >
          Удалить клуб
        </Button>
      }
    >
      <p className={classes.text}>
        Удаление клуба приведёт к потере всех данных, включая историю турниров, участников и статистику.
      </p>
    </Card>
  )
}
