/*
 * Lets a person run the selected tournament by microphone, by typed phrase or by button. The three
 * ways share one assistant object: typed and tapped commands go to its command function, and the
 * record button uses its listen function and the microphone's stop. The same object supplies the
 * history and the chosen voice, and its answer function is also what speaks changes to the
 * tournament. Without a tournament the inputs for commands are disabled, but the voice can still
 * be chosen.
 */
import { Alert, Badge, Button, Text, TextInput } from '@mantine/core'
import { Mic, Send, Square, VolumeX } from 'lucide-react'
import { type FormEvent, type ReactNode, useState } from 'react'
import type { Tables } from '@/core/backend/database.types.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { ASSISTANT_VOICES, EXAMPLES } from '../commands.ts'
import { useIsSpeaking } from '../speaker.ts'
import { useSpokenChanges } from '../use-spoken-changes.ts'
import { type OnVoiceAction, useVoiceAssistant } from '../use-voice-assistant.ts'
import { CommandButtons } from './CommandButtons.tsx'
import { CommandHistory } from './CommandHistory.tsx'
import { TournamentSummary } from './TournamentSummary.tsx'
import classes from './VoiceAssistantPanel.module.css'

interface VoiceAssistantPanelProps {
  /**
   * Undefined until a tournament is chosen. The hooks below still run then, since React needs them
   * called in the same order on every render.
   */
  selectedTournament: Tables<'tournaments'> | undefined
  onStatusChange: OnVoiceAction
}

/** Runs a tournament by word: said, typed or tapped. */
export function VoiceAssistantPanel({ selectedTournament, onStatusChange }: VoiceAssistantPanelProps) {
  const assistant = useVoiceAssistant(selectedTournament, onStatusChange)
  const { command, isBusy, microphone, history, voice, setVoice } = assistant
  // Uses the assistant's own answer function and its sinceCommand, so spoken changes and replies
  // to commands go through one assistant and not two.
  useSpokenChanges({
    tournament: selectedTournament,
    sinceCommand: assistant.sinceCommand,
    say: assistant.answer,
  })
  // Read from the speaker and not from the assistant, so the badge follows speech itself and can
  // show together with the listening badge.
  const isSpeaking = useIsSpeaking()
  // A voice that is switched off is reported before a missing one, so at most one of the two
  // alerts appears. The record button is blocked only in the idle phase: if the assistant is busy
  // while listening, (false || true) && false is false, and the recording can still be stopped.
  // Typed phrases do not wait for isBusy. The chosen voice is compared by identity, so it has to
  // be an element of ASSISTANT_VOICES itself; a copy with the same id would mark no button.
  return (
    <div className={classes.layout}>
      <div className={classes.column}>
        <Card
          title="Профессиональный голосовой ассистент"
          actions={
            <>
              {microphone.phase === 'listening' && (
                <Badge variant="filled" color="danger">
                  Слушаю
                </Badge>
              )}
              {isSpeaking && (
                <Badge variant="filled" color="accent">
                  Говорю
                </Badge>
              )}
              <Badge color={selectedTournament ? 'live' : 'gray'}>
                {selectedTournament ? 'Активен' : 'Ожидание'}
              </Badge>
            </>
          }
        >
          {assistant.isSwitchedOff ? (
            <Silence title="Голос выключен">
              Команды выполняются, но объявления и ответы не звучат. Включить голос можно в настройках.
            </Silence>
          ) : (
            assistant.hasVoice || (
              <Silence title="Ошибка генерации речи">
                Этому устройству нечем говорить. Ответы остаются в истории команд.
              </Silence>
            )
          )}
          {microphone.listener !== 'none' && (
            <RecordButton
              assistant={assistant}
              disabled={(!selectedTournament || isBusy) && microphone.phase === 'idle'}
            />
          )}
          <PhraseForm
            hint={microphone.listener === 'none' ? 'Речь здесь не распознаётся' : undefined}
            disabled={!selectedTournament}
            onPhrase={command}
          />
          {selectedTournament ? (
            <TournamentSummary tournament={selectedTournament} />
          ) : (
            <Text c="dimmed">Сначала выберите турнир для управления</Text>
          )}
          <div className={classes.voices}>
            <span id="assistant-voice">Голос ассистента:</span>
            <Button.Group aria-labelledby="assistant-voice" className={classes.voiceButtons}>
              {ASSISTANT_VOICES.map((offered) => (
                <Button
                  key={offered.id}
                  variant={offered === voice ? 'light' : 'default'}
                  aria-pressed={offered === voice}
                  onClick={() => setVoice(offered)}
                >
                  {offered.name}
                </Button>
              ))}
            </Button.Group>
          </div>
        </Card>
        {history.length > 0 && <CommandHistory entries={history} />}
      </div>

      <div className={classes.column}>
        <Card title="Управление турниром">
          <CommandButtons disabled={!selectedTournament} onCommand={command} />
        </Card>

        <Card title="Голосовые команды">
          <div className={classes.examples}>
            {EXAMPLES.map(({ name, phrases }) => (
              <div key={name}>
                <h4>{name}</h4>
                <ul>
                  {phrases.map((phrase) => (
                    <li key={phrase}>"{phrase}"</li>
                  ))}
                </ul>
              </div>
            ))}
          </div>
          <Text c="dimmed">
            <strong>Совет:</strong> Говорите четко и естественно. Ассистент понимает команды на русском языке
            и может выполнять сложные действия, например «Пересади Петрова за стол номер пять».
          </Text>
        </Card>
      </div>
    </div>
  )
}

const Silence = ({ title, children }: { title: string; children: ReactNode }) => (
  <Alert color="warning" icon={<VolumeX size={20} />} title={title}>
    {children}
  </Alert>
)

/**
 * Taken from the hook's return value, so the button's props follow the hook without a second
 * declaration.
 */
type Assistant = ReturnType<typeof useVoiceAssistant>

/**
 * One button both starts and stops a recording, and the microphone phase decides which. In the
 * opening and recognizing phases it shows a loader and takes no clicks, so a second recording
 * cannot be started from here in between.
 */
function RecordButton({
  assistant: { microphone, listen },
  disabled,
}: {
  assistant: Assistant
  disabled: boolean
}) {
  const { phase, stop } = microphone
  const isListening = phase === 'listening'
  // Has one text for each phase and is indexed by the phase directly, so a new phase needs an
  // entry here. The paragraph that shows it stays mounted with the status role, which lets screen
  // readers announce each change.
  const waits = {
    idle: 'Скажите, например: «Таймер двадцать минут»',
    opening: 'Включаю микрофон…',
    listening: 'Слушаю команду...',
    recognizing: 'Распознаю речь...',
  }
  return (
    <div className={classes.record}>
      <Button
        size="xl"
        fullWidth
        color={isListening ? 'danger' : 'accent'}
        leftSection={isListening ? <Square size={24} /> : <Mic size={24} />}
        loading={phase === 'opening' || phase === 'recognizing'}
        disabled={disabled}
        onClick={isListening ? stop : listen}
      >
        {isListening ? 'Остановить' : 'Дать команду'}
      </Button>
      <p role="status">{waits[phase]}</p>
    </div>
  )
}

interface PhraseFormProps {
  /**
   * Shown under the field's label; undefined leaves the description out.
   */
  hint: string | undefined
  /**
   * Blocks sending only. The field stays editable, so a phrase can be typed before a tournament is
   * chosen.
   */
  disabled: boolean
  /**
   * Receives text that is already trimmed and never empty.
   */
  onPhrase: (phrase: string) => void
}

function PhraseForm({ hint, disabled, onPhrase }: PhraseFormProps) {
  const [phrase, setPhrase] = useState('')
  // Both the button and the submit handler work from this trimmed text, while the field keeps what
  // was typed: "  Таймер 20 минут " is sent without its outer spaces.
  const text = phrase.trim()
  function submit(event: FormEvent) {
    // Without this the browser would submit the form itself and reload the page.
    event.preventDefault()
    // Repeats the condition that disables the button, so the handler holds the rule by itself
    // however the submit event came about.
    if (!text || disabled) return
    onPhrase(text)
    // Clears the field as soon as the phrase is handed over, without waiting for the command's
    // outcome.
    setPhrase('')
  }
  return (
    <form className={classes.phrase} onSubmit={submit}>
      <TextInput
        label="Команда словами"
        description={hint}
        placeholder="Таймер 20 минут"
        autoComplete="off"
        value={phrase}
        onChange={(event) => setPhrase(event.currentTarget.value)}
      />
      <Button type="submit" variant="default" leftSection={<Send size={18} />} disabled={disabled || !text}>
        Выполнить
      </Button>
    </form>
  )
}
