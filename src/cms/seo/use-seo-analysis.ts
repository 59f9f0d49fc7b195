import { useState } from 'react'
import { callFunction } from '@/core/backend/call-function.ts'
import type { Message } from '@/core/writing/messages.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import type { SeoAnalyzerReply, SeoAnalyzerRequest, SeoRecommendations } from './analysis.ts'

/** A service thinks for a while. */
const LONGEST_WAIT_MS = 50_000

export const askAnalyzer = (request: SeoAnalyzerRequest, refusal?: string) =>
  callFunction<SeoAnalyzerReply>('seo-analyzer', { ...request }, { limitMs: LONGEST_WAIT_MS, refusal })

interface AnalysisTexts {
  /** Said when a service has answered. */
  done: Message
  failed: string
  /** The reason of a failure that names none. */
  refusal: string
  /** What was asked for; an answer without it is passed over in silence. */
  wants?: keyof SeoRecommendations
}

/** Advice for the asking; the last answer stays until the next one. */
export function useSeoAnalysis({ done, failed, refusal, wants }: AnalysisTexts) {
  const [reply, setReply] = useState<SeoAnalyzerReply>()
  const [analyse, isAnalysing] = useWrite(
    async (request: SeoAnalyzerRequest) => {
      const answer = await askAnalyzer(request, refusal)
      setReply(answer)
      return answer
    },
    {
      done(answer) {
        if (wants && !answer.recommendations?.[wants]) return undefined
        return answer.by_rules ? ['Готово', 'По правилам: AI не подключён'] : done
      },
      failed,
    },
  )
  return { reply, analyse, isAnalysing }
}
