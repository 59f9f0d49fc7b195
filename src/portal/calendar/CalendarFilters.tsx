/*
 * Offers the calendar's filters by club, format, status and fee. The filter itself belongs to the
 * caller: each control reports only the fields it changes through `onChange`, and the new values
 * come back as props. The one local state is the position of the fee handles while they are
 * dragged. The choices of formats and the fee scale are derived from `events`, and the reset
 * button appears once a filter is set.
 */
import { Button, RangeSlider, Stack, Text } from '@mantine/core'
import { type ReactNode, useEffect, useState } from 'react'
import { ClubFilter } from '@/club/ClubFilter.tsx'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { useTranslation } from '@/core/texts/texts.ts'
import { formatName } from '@/tournament/record/formats.ts'
import { formatsOf } from '@/tournament/schedule/filters/filters.ts'
import { byHandle } from '@/ui/inputs/by-handle.ts'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { ColourDots } from '@/ui/marks/ColourDots.tsx'
import { formatNumber, formatRubles } from '@/ui/text/format.ts'
import { type CalendarFilter, countFilters, FEE_STEP, feeScaleOf } from './events.ts'
import type { CalendarClub, CalendarEvent } from './queries.ts'

/** Players say these words in every language, so they aren't translated. */
const FORMATS: Record<string, string> = {
  freezeout: 'Freezeout',
  'reentry-additional': 'Re-entry + Addon',
  knockout: 'Knockout',
}

interface CalendarFiltersProps {
  /**
   * Meant to be the events before filtering. If the narrowed ones were passed, choosing one format
   * would take the others off the list and shrink the fee scale.
   */
  events: readonly CalendarEvent[]
  clubs: readonly CalendarClub[]
  filter: CalendarFilter
  /**
   * Gets only the changed fields, so the receiver has to merge them into the rest of the filter.
   */
  onChange: (changes: Partial<CalendarFilter>) => void
}

/** Whose tournaments, how they are played, where they stand and what they cost. */
export function CalendarFilters({ events, clubs, filter, onChange }: CalendarFiltersProps) {
  const { t } = useTranslation()
  // Null means "no restriction", the same value that the reset button writes for format and
  // status.
  const all = { value: null, label: t('calendar.allLabel') }
  // Null comes from the "all" choice and empties the set. Otherwise the club is switched: from {a,
  // b}, pressing b leaves {a}, and pressing c gives {a, b, c}.
  const toggleClub = (club: string | null) => {
    // A copy, because `filter.clubs` belongs to the caller and must not change under it.
    const chosen = new Set(club ? filter.clubs : [])
    // `delete` returns true if the club was in the set, so this one condition removes a chosen
    // club and adds a missing one.
    if (club && !chosen.delete(club)) chosen.add(club)
    onChange({ clubs: chosen })
  }
  return (
    <Stack gap="md">
      <Labelled label={t('calendar.clubsLabel')}>
        <ClubFilter
          label={t('calendar.clubsLabel')}
          clubs={clubs}
          allLabel={all.label}
          icon={(club) => (
            <>
              {club.logo_url && <ClubLogo club={club} size={22} />}
              <ColourDots colours={[club.primary_color]} />
            </>
          )}
          value={filter.clubs}
          onChange={toggleClub}
        />
      </Labelled>
      <Labelled label={t('calendar.format')}>
        <Choices
          label={t('calendar.format')}
          options={[
            all,
            ...formatsOf(events).map((value) => ({ value, label: FORMATS[value] ?? formatName(value) })),
          ]}
          value={filter.format}
          onChange={(format) => onChange({ format })}
        />
      </Labelled>
      <Labelled label={t('calendar.status')}>
        <Choices
          label={t('calendar.status')}
          options={[
            all,
            { value: 'registration', label: t('calendar.registration') },
            { value: 'active', label: t('calendar.active') },
            { value: 'completed', label: t('calendar.completed') },
          ]}
          value={filter.status}
          onChange={(status) => onChange({ status })}
        />
      </Labelled>
      <FeeRange scale={feeScaleOf(events)} filter={filter} onChange={onChange} />
      {countFilters(filter) > 0 && (
        <Button
          variant="default"
          style={{ justifySelf: 'start', alignSelf: 'start' }}
          onClick={() =>
            onChange({ clubs: new Set(), format: null, status: null, lowestFee: null, highestFee: null })
          }
        >
          {t('calendar.resetFilters')}
        </Button>
      )}
    </Stack>
  )
}

/**
 * The visible caption is plain text that isn't tied to the control, which is why the controls get
 * the same label as a prop.
 */
const Labelled = ({ label, children }: { label: ReactNode; children: ReactNode }) => (
  <div>
    <Text size="sm" c="dimmed" mb="xs">
      {label}
    </Text>
    {children}
  </div>
)

interface FeeRangeProps extends Pick<CalendarFiltersProps, 'filter' | 'onChange'> {
  /** Its upper end, in roubles. */
  scale: number
}

/** An end that stands at the edge of the scale excludes nothing, also when another month has a longer one. */
function FeeRange({ scale, filter: { lowestFee, highestFee }, onChange }: FeeRangeProps) {
  const { t } = useTranslation()
  // Null stands for the edge of the scale. Both ends are held within it: a highest fee of 3000 on
  // a scale up to 1600 puts the handle at 1600, while the filter keeps its 3000 until a handle is
  // let go.
  const low = Math.min(lowestFee ?? 0, scale)
  const high = Math.min(highestFee ?? scale, scale)
  // Follows the handles during a drag, so the caption changes at once but the filter only when a
  // handle is let go.
  const [moved, setMoved] = useState<[number, number]>([low, high])
  // Brings the handles back in line when the filter or the scale changes from outside, for example
  // on a reset or in another month. The dependencies are the two numbers, as a new array on each
  // render would run this every time and undo the drag.
  useEffect(() => setMoved([low, high]), [low, high])
  return (
    <Labelled label={`${t('calendar.buyIn')}: ${formatNumber(moved[0])} — ${formatRubles(moved[1])}`}>
      <RangeSlider
        {...byHandle}
        max={scale}
        step={FEE_STEP}
        minRange={0}
        label={null}
        mx="sm"
        maw="34rem"
        thumbSize={24}
        thumbFromLabel={`${t('calendar.buyIn')}: от`}
        thumbToLabel={`${t('calendar.buyIn')}: до`}
        value={moved}
        onChange={setMoved}
        onChangeEnd={([from, to]) =>
          onChange({ lowestFee: from > 0 ? from : null, highestFee: to < scale ? to : null })
        }
      />
    </Labelled>
  )
}
