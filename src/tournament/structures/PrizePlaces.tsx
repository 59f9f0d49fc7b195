/*
 * Shows the prize table of a tournament and lets a manager change it. The table comes from the
 * stored payouts or, when there are none, from a default worked out from the number of entrants
 * and the pool. Editing happens in a draft that remembers the payouts it started from; saving
 * sends both, and cancelling drops the draft. If the stored payouts change meanwhile, saving is
 * disabled until the other version is loaded. The switch in the settings stores directly, without
 * a draft.
 */
import { ActionIcon, Button, Text } from '@mantine/core'
import { Calculator, Minus, Pencil, Plus } from 'lucide-react'
import { useState } from 'react'
import { useWrite } from '@/core/writing/use-write.ts'
import { confirm } from '@/ui/confirm.tsx'
import { counted } from '@/ui/format.ts'
import { SectionHeading } from '@/ui/SectionHeading.tsx'
import { rpsPool } from '../record/money.ts'
import { isFinished } from '../record/statuses.ts'
import { usePrizeWriter } from './actions.ts'
import { OutdatedNotice } from './OutdatedNotice.tsx'
import { PrizeSettings } from './PrizeSettings.tsx'
import { PrizeTable } from './PrizeTable.tsx'
import {
  addPrizePlace,
  defaultPrizes,
  type PrizePlace,
  readPrizes,
  removeLastPrizePlace,
  sameShares,
  setPercentage,
} from './prize-structure.ts'
import type { PrizeData } from './queries.ts'

interface Draft {
  places: PrizePlace[]
  /** The stored rows that it was made from. */
  from: PrizeData['payouts']
}

/** The table that a director has made or, without one, the usual one, which follows the field. */
export function PrizePlaces({ data, isManaged }: { data: PrizeData; isManaged: boolean }) {
  const { tournament, registrations, payouts } = data
  // Undefined means that nothing is being edited. The buttons, the editable percentages and the
  // lock on the settings all depend on it.
  const [draft, setDraft] = useState<Draft>()

  const isOver = isFinished(tournament.status)
  // Some who registered may never have come.
  const entrants = (isOver ? registrations.filter((entry) => entry.final_position) : registrations).length
  const pool = rpsPool(tournament, registrations, 'total down')
  const usual = defaultPrizes(entrants, pool)
  // An empty list of payouts is itself the sign of automatic calculation; no separate flag is
  // read. Storing a row therefore ends it, and storing an empty list brings it back.
  const isFollowing = payouts.length === 0
  const shown = isFollowing ? usual : readPrizes(payouts, pool)

  const replace = usePrizeWriter(tournament.id)
  const [store, isStoring] = useWrite(
    async ({ places, from }: Draft) => {
      // The draft is dropped after the write has succeeded. If replace throws, the next line isn't
      // reached and the typed percentages stay on screen for another try.
      await replace(places, from)
      setDraft(undefined)
    },
    {
      done: ['Сохранено', 'Структура призового фонда обновлена'],
      failed: 'Не удалось сохранить структуру призового фонда',
    },
  )
  // Starts a draft, or restarts it when another version is loaded, and ties it to the payouts of
  // this moment. That is what makes an outdated draft current again.
  const edit = (places: PrizePlace[]) => setDraft({ places, from: payouts })
  // Keeps "from" as it was, so that editing can't hide a change made elsewhere. With no draft open
  // it does nothing, instead of starting one that has no base.
  const change = (places: PrizePlace[]) => setDraft((before) => before && { ...before, places })

  /** Switched off, the table stays as it is, whoever registers. */
  const follow = async (isOn: boolean) => {
    const question = {
      title: 'Вернуть автоматический расчёт?',
      text: 'Проценты, заданные вручную, сменит обычная таблица для этого числа игроков.',
      action: 'Вернуть',
    }
    // Switching off stores the table now on screen, which fixes it as rows. Switching on stores an
    // empty list, and asks first because the percentages set by hand are lost; a refusal stores
    // nothing. Switching off loses nothing, so it isn't asked about.
    if (!isOn || (await confirm(question))) store({ places: isOn ? [] : shown, from: payouts })
  }

  const places = draft?.places ?? shown
  // Not judged while storing, since the payouts may already be the ones just saved while the draft
  // still holds the old ones.
  const isOutdated = draft && !isStoring && !sameShares(draft.from, payouts)
  return (
    <>
      {isManaged && (
        <PrizeSettings
          data={data}
          pool={pool}
          isFollowing={isFollowing}
          isLocked={isOver || isStoring || Boolean(draft) || !shown.length}
          onFollow={follow}
        />
      )}
      <SectionHeading
        title="Призовые места"
        caption={`Призовых мест: ${places.length} из ${counted(entrants, ['игрока', 'игроков', 'игроков'])}`}
      >
        {draft ? (
          <>
            <ActionIcon
              variant="default"
              title="Удалить последнее место"
              aria-label="Удалить последнее место"
              disabled={draft.places.length <= 1}
              onClick={() => change(removeLastPrizePlace(draft.places, pool))}
            >
              <Minus size={18} />
            </ActionIcon>
            <ActionIcon
              variant="default"
              title="Добавить призовое место"
              aria-label="Добавить призовое место"
              disabled={draft.places.length >= entrants}
              onClick={() => change(addPrizePlace(draft.places, pool))}
            >
              <Plus size={18} />
            </ActionIcon>
            <Button variant="default" onClick={() => setDraft(undefined)}>
              Отмена
            </Button>
            <Button loading={isStoring} disabled={isOutdated} onClick={() => store(draft)}>
              Сохранить
            </Button>
          </>
        ) : (
          <>
            {!isFollowing && (
              <Button variant="default" leftSection={<Calculator size={18} />} onClick={() => edit(usual)}>
                Авто-расчет
              </Button>
            )}
            <Button variant="default" leftSection={<Pencil size={18} />} onClick={() => edit(shown)}>
              Редактировать
            </Button>
          </>
        )}
      </SectionHeading>
      {isOutdated && (
        <OutdatedNotice title="Призовые места изменил другой директор" onLoad={() => edit(shown)}>
          Ваши проценты пока на экране; сохранить их поверх его таблицы нельзя.
        </OutdatedNotice>
      )}
      {places.length > 0 ? (
        <PrizeTable
          places={places}
          entrants={entrants}
          onPercentage={draft && ((place, typed) => change(setPercentage(draft.places, place, typed, pool)))}
        />
      ) : (
        <Text c="dimmed">Таблица появится, когда зарегистрируются хотя бы двое игроков.</Text>
      )}
    </>
  )
}
