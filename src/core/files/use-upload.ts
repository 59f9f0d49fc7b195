import { useEffect, useRef, useState } from 'react'
import { useUnsavedWork } from '@/ui/dialogs/unsaved-work.ts'
import type { Message } from '../writing/messages.ts'
import { useWrite } from '../writing/use-write.ts'
import { type FilePlace, uploadFile } from './upload.ts'

/** Uploads one picture at a time. Whoever leaves meanwhile is asked, and then it stops. */
export function useUpload(place: FilePlace, done?: Message) {
  const [progress, setProgress] = useState<number | null>(0)
  const [refusal, setRefusal] = useState<string | null>(null)
  const leaving = useRef<AbortController>(null)
  useEffect(() => {
    const controller = new AbortController()
    leaving.current = controller
    return () => controller.abort()
  }, [])

  const [upload, isUploading] = useWrite(
    (file: File) => {
      setProgress(null)
      return uploadFile(file, place, { onProgress: setProgress, signal: leaving.current?.signal })
    },
    { done, showFailure: setRefusal },
  )
  useUnsavedWork(isUploading)
  return {
    upload,
    isUploading,
    /** From 0 to 1; null while a picture is made smaller. */
    progress,
    refusal,
    setRefusal,
  }
}
