import { useEffect, useRef, useState } from 'react'
import { useUnsavedWork } from '@/ui/dialogs/unsaved-work.ts'
import type { Message } from '../writing/messages.ts'
import { useWrite } from '../writing/use-write.ts'
import { type FilePlace, uploadFile } from './upload.ts'

/** Uploads one picture at a time. Whoever leaves meanwhile is asked, and then it stops; so it does with `stop`. */
export function useUpload(place: FilePlace, done?: Message) {
  const [progress, setProgress] = useState<number | null>(0)
  const [refusal, setRefusal] = useState<string | null>(null)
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
  return {
    upload,
    stop,
    isUploading,
    /** From 0 to 1; null while a picture is made smaller. */
    progress,
    refusal,
    setRefusal,
  }
}
