/*
 * Edits the account's voice settings and shows the account's own warnings below them. The form
 * draws the stored settings with local edits laid over them. Switches and selects write at once,
 * sliders when released, and the save button sends all the local edits together. Reset reads the
 * stored settings again and then drops the edits.
 */
import { Button, Select, Slider, Switch } from '@mantine/core'
import { RotateCcw, Save } from 'lucide-react'
import { useState } from 'react'
import { useAuth } from '@/core/session/session.tsx'
import { useWrite, useWriter } from '@/core/writing/use-write.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { WaitingState } from '@/ui/feedback/States.tsx'
import { byHandle } from '@/ui/inputs/by-handle.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { saveVoiceSettings } from '../actions.ts'
import { useVoiceSettings } from '../queries.ts'
import type { VoiceSettings } from '../settings.ts'
import { OwnWarnings } from './OwnWarnings.tsx'
import classes from './VoiceSettingsUI.module.css'

/**
 * The const assertion, here and on the lists below, keeps the values as literal types instead of
 * plain strings.
 */
const LANGUAGES = [
  { value: 'ru', label: 'Русский' },
  { value: 'en', label: 'English' },
  { value: 'es', label: 'Español' },
  { value: 'fr', label: 'Français' },
  { value: 'de', label: 'Deutsch' },
] as const

const PROVIDERS = [
  { value: 'system', label: 'Системный голос' },
  { value: 'elevenlabs', label: 'ElevenLabs AI' },
] as const

/**
 * Offered only while the ElevenLabs engine is chosen. Choosing another engine hides this list but
 * leaves the stored voice as it was.
 */
const VOICES = [
  { value: 'Aria', label: 'Aria (женский, английский)' },
  { value: 'Roger', label: 'Roger (мужской, английский)' },
  { value: 'Sarah', label: 'Sarah (женский, английский)' },
  { value: 'George', label: 'George (мужской, английский)' },
  { value: 'Charlotte', label: 'Charlotte (женский, английский)' },
] as const

/**
 * The first item of each pair is the key under warning_intervals that its switch reads and writes.
 */
const WARNINGS = [
  ['five_minutes', 'За 5 минут до окончания уровня'],
  ['two_minutes', 'За 2 минуты до окончания уровня'],
  ['one_minute', 'За 1 минуту до окончания уровня'],
  ['thirty_seconds', 'За 30 секунд до окончания уровня'],
  ['ten_seconds', 'За 10 секунд до окончания уровня'],
] as const

/**
 * Help text only: nothing here is matched against what is said.
 */
const COMMANDS = [
  ['Турнир:', 'запустить, остановить, завершить'],
  ['Блайнды:', 'следующий уровень, предыдущий'],
  ['Время:', 'добавить минуты, установить таймер'],
  ['Игроки:', 'добавить, показать список, ребай'],
] as const

export function VoiceSettingsUI() {
  const query = useVoiceSettings()
  // Passes on the data of the fresh reading, so whoever awaits it continues after the stored
  // settings have been renewed.
  const reload = async () => (await query.refetch()).data
  return (
    <QueryState
      query={query}
      failed="Ошибка загрузки настроек голосового управления"
      waiting={<WaitingState text="Загрузка настроек..." />}
    >
      {(stored) => (
        <div className={classes.layout}>
          <SettingsForm stored={stored} reload={reload} />
          <OwnWarnings />
        </div>
      )}
    </QueryState>
  )
}

interface SettingsFormProps {
  stored: VoiceSettings
  reload: () => Promise<VoiceSettings | undefined>
}

/**
 * Picks the names of the settings whose value has type T. Each name maps to itself or to never,
 * and the index at the end joins what is left: for boolean, voice_enabled stays and volume_level
 * drops out. This lets the helpers below read settings[field] as T without a cast.
 */
type Field<T> = {
  [Name in keyof VoiceSettings]: VoiceSettings[Name] extends T ? Name : never
}[keyof VoiceSettings]

/** Each change takes effect at once, on every screen of the account. */
function SettingsForm({ stored, reload }: SettingsFormProps) {
  const { user } = useAuth()
  // Holds only the fields touched here, so untouched ones keep following the stored settings when
  // those are read again.
  const [changed, setChanged] = useState<Partial<VoiceSettings>>({})
  // Local edits win: a stored volume of 70 with a changed volume of 80 shows 80, and the rest
  // comes from the store.
  const settings = { ...stored, ...changed }
  const write = useWriter()

  // Shows the change before the write has answered. Only the fields just changed are sent, not the
  // earlier edits, so a switch does not write other settings along with its own.
  function change(changes: Partial<VoiceSettings>) {
    setChanged({ ...changed, ...changes })
    write({ send: () => saveVoiceSettings(user?.id, changes), failed: 'Ошибка сохранения настроек' })
  }

  // Sends the edits gathered since mounting or since the last reset, including those already
  // written one by one, and confirms with a message, which the single writes do not ask for.
  const [save, isSaving] = useWrite(() => saveVoiceSettings(user?.id, changed), {
    done: 'Настройки голосового управления сохранены',
    failed: 'Ошибка сохранения настроек',
  })
  const [reset, isResetting] = useWrite(async () => {
    // The reading comes first. If the edits were dropped before it, the form would show the old
    // stored values until the answer arrived.
    await reload()
    setChanged({})
  })

  // The computed key makes a change with just this one field.
  const toggle = (field: Field<boolean>, label: string, description: string) => (
    <Switch
      label={label}
      description={description}
      checked={settings[field]}
      onChange={(event) => change({ [field]: event.currentTarget.checked })}
    />
  )
  // Dragging changes local state only, and the write waits for the release: moving the volume from
  // 50 to 65 shows 55 and 60 on the way but sends 65 alone. The field name doubles as the element
  // id that labels the thumb, so each field may have only one slider on the page.
  const slider = (
    field: Field<number>,
    [min, max, step]: [number, number, number],
    label: string,
    description?: string,
  ) => (
    <div>
      <div id={field}>{label}</div>
      <Slider
        {...byHandle}
        thumbProps={{ 'aria-labelledby': field }}
        size="lg"
        label={null}
        min={min}
        max={max}
        step={step}
        value={settings[field]}
        onChange={(value) => setChanged({ ...changed, [field]: value })}
        onChangeEnd={(value) => change({ [field]: value })}
      />
      {description && <small>{description}</small>}
    </div>
  )
  // Edits merge one level deep, so a warning switch has to pass the whole warning_intervals object
  // with its one key replaced; the key alone would drop the other warnings. A key that is missing
  // there counts as off. The selects ignore null, as these fields need a value. Rounding keeps the
  // threshold's label whole: 0.55 * 100 is slightly above 55 in floating point and shows as 55%.
  return (
    <Card title="Настройки голосового управления">
      {toggle('voice_enabled', 'Голосовое управление', 'Включить/выключить голосовые команды')}
      {toggle(
        'auto_confirm_critical',
        'Автоподтверждение критичных операций',
        'Автоматически подтверждать команды завершения турнира',
      )}
      <div className={classes.choices}>
        <Select
          label="Язык голосового управления"
          placeholder="Выберите язык"
          data={LANGUAGES}
          allowDeselect={false}
          value={settings.voice_language}
          onChange={(voice_language) => voice_language && change({ voice_language })}
        />
        <Select
          label="Голосовой движок"
          placeholder="Выберите голосовой движок"
          data={PROVIDERS}
          allowDeselect={false}
          value={settings.voice_provider}
          onChange={(voice_provider) => voice_provider && change({ voice_provider })}
        />
        {settings.voice_provider === 'elevenlabs' && (
          <Select
            label="Голос ElevenLabs"
            placeholder="Выберите голос"
            data={VOICES}
            allowDeselect={false}
            value={settings.elevenlabs_voice}
            onChange={(elevenlabs_voice) => elevenlabs_voice && change({ elevenlabs_voice })}
          />
        )}
      </div>
      {settings.voice_provider === 'elevenlabs' &&
        toggle(
          'browser_tts_fallback',
          'Резервный браузерный TTS',
          'Использовать браузерный синтез речи при ошибке ElevenLabs',
        )}
      <fieldset className={classes.warnings}>
        <legend>Временные предупреждения</legend>
        {WARNINGS.map(([key, label]) => (
          <Switch
            key={key}
            label={label}
            checked={settings.warning_intervals[key] === true}
            onChange={(event) =>
              change({
                warning_intervals: { ...settings.warning_intervals, [key]: event.currentTarget.checked },
              })
            }
          />
        ))}
      </fieldset>
      <div className={classes.sliders}>
        {slider(
          'confidence_threshold',
          [0.5, 1, 0.05],
          `Порог уверенности распознавания: ${Math.round(settings.confidence_threshold * 100)}%`,
          'Минимальная уверенность для выполнения голосовых команд',
        )}
        {slider('volume_level', [0, 100, 5], `Громкость голосовых ответов: ${settings.volume_level}%`)}
        {slider(
          'voice_speed',
          [0.5, 2, 0.1],
          `Скорость речи: ${settings.voice_speed}x`,
          'Скорость воспроизведения голосовых ответов',
        )}
      </div>
      <div className={classes.buttons}>
        <Button
          variant="default"
          leftSection={<RotateCcw size={18} />}
          disabled={isSaving || isResetting}
          onClick={reset}
        >
          Сброс
        </Button>
        <Button leftSection={<Save size={18} />} disabled={isSaving} onClick={save}>
          {isSaving ? 'Сохранение...' : 'Сохранить настройки'}
        </Button>
      </div>
      <Commands />
    </Card>
  )
}

/**
 * Takes no props and reads no settings, so the list stays the same when voice control is switched
 * off.
 */
const Commands = () => (
  <div className={classes.commands}>
    <h4>Доступные голосовые команды:</h4>
    {COMMANDS.map(([subject, commands]) => (
      <p key={subject}>
        <strong>{subject}</strong> {commands}
      </p>
    ))}
  </div>
)
