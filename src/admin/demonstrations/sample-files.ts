import { File, FileText, ImageIcon, Music, Video } from 'lucide-react'
import { backendNow } from '@/core/backend/backend-time.ts'

/** A file that is only shown here. */
export interface SampleFile {
  id: string
  name: string
  size: number
  /** As browsers name it: `image/png`. */
  type: string
  url: string
  folder: string
  at: number
  /** In pixels: «1920 × 1080». */
  dimensions?: string
}

const kinds = [
  { begins: 'image/', kind: 'image', Icon: ImageIcon },
  { begins: 'video/', kind: 'video', Icon: Video },
  { begins: 'audio/', kind: 'audio', Icon: Music },
  { begins: 'application/pdf', kind: 'document', Icon: FileText },
] as const

export const kindOf = ({ type }: Pick<SampleFile, 'type'>) =>
  kinds.find(({ begins }) => type.startsWith(begins)) ?? { kind: 'document', Icon: File }

/** What somebody has chosen on his device, shown under an address that only this page knows. */
export const toSampleFiles = (chosen: readonly globalThis.File[], folder: string): SampleFile[] =>
  chosen.map((file, index) => ({
    id: `${backendNow()}${index}`,
    name: file.name,
    size: file.size,
    type: file.type,
    url: URL.createObjectURL(file),
    folder,
    at: backendNow(),
  }))
