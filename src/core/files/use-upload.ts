import { useWindowEvent } from '@mantine/hooks'
import { useEffect, useRef, useState } from 'react'
import { useLeaving, useLeft } from '@/ui/dialogs/left.ts'
import { useUnsavedWork } from '@/ui/dialogs/unsaved-work.ts'
import type { Message } from '../writing/messages.ts'
import { useWrite } from '../writing/use-write.ts'
import { type FilePlace, uploadFile } from './upload.ts'

/**
 * Uploads one picture at a time. Whoever leaves meanwhile is asked, and then it stops; so it does with `stop`. Of what was chosen a
 * page that is loaded anew, as phones do it after the camera, can only say that it is gone: `name` tells one field from others.
 */
export function useUpload(name: string, place: FilePlace, done?: Message) {
  const isLost = useLeft<boolean>(`file ${name}`)
  const [progress, setProgress] = useState<number | null>(0)
  const [refusal, setRefusal] = useState(isLost ? 'Страница открылась заново, выберите файл ещё раз' : null)
  const sending = useRef<AbortController>(null)
  const stop = () => sending.current?.abort()
  useEffect(() => () => sending.current?.abort(), [])

  const [upload, isUploading] = useWrite(
    (file: File) => {
      setProgress(null)
      sending.current = new AbortController()
      return uploadFile(file, place, { onProgress: setProgress, signal: sending.current.signal })
    },
    { done, showFailure: (reason) => setRefusal(sending.current?.signal.aborted ? null : reason) },
  )
  useUnsavedWork(isUploading)
  const isChoosing = useRef(false)
  useWindowEvent('focus', () => {
    isChoosing.current = false
  })
  useLeaving(`file ${name}`, () => isUploading || isChoosing.current || undefined)
  return {
    upload,
    stop,
    /** The chooser opens, or the camera. */
    noteChoice() {
      isChoosing.current = true
    },
    isUploading,
    /** From 0 to 1; null while a picture is made smaller. */
    progress,
    refusal,
    setRefusal,
  }
}
