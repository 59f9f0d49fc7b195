import { Refused } from '@/core/writing/write.ts'

/** Some browsers forget to say that an utterance has ended. Nobody speaks as slowly as this. */
const longest = (text: string, rate: number) => 4000 + (text.length * 120) / rate

/** iOS speaks by itself once it has answered a touch. */
export const wakeVoice = () => window.speechSynthesis?.speak(new SpeechSynthesisUtterance(''))

interface BrowserVoice {
  /** As in the settings. */
  language?: string
  /** 0 to 1. */
  volume: number
  rate?: number
  pitch?: number
}

/** The browser's own voice. Ends with the last word, or when it is cut off. */
export function speakInBrowser(text: string, voice: BrowserVoice, cut: AbortSignal): Promise<void> {
  if (!('speechSynthesis' in window))
    return Promise.reject(new Refused('Браузер не поддерживает speechSynthesis'))
  const { language, volume, rate = 1, pitch = 1 } = voice
  return new Promise((resolve, reject) => {
    const utterance = new SpeechSynthesisUtterance(text)
    const lang = language === 'en' ? 'en-US' : 'ru-RU'
    Object.assign(utterance, { lang, volume, rate, pitch })
    let hasBegun = false
    const limit = setTimeout(
      () => {
        speechSynthesis.cancel()
        if (hasBegun) resolve()
        else reject(new Refused('Браузер молчит: в системе нет голоса'))
      },
      longest(text, rate),
    )
    utterance.onstart = () => {
      hasBegun = true
    }
    utterance.onend = () => {
      clearTimeout(limit)
      resolve()
    }
    utterance.onerror = ({ error }) => {
      clearTimeout(limit)
      if (cut.aborted) resolve()
      else reject(new Refused(`Браузер не смог говорить (${error})`))
    }
    cut.addEventListener('abort', () => speechSynthesis.cancel())
    speechSynthesis.speak(utterance)
  })
}
