/*
 * Gives each content type the label and icon that editors see.
 */
import { Braces, Code, ImageIcon, type LucideIcon, Type } from 'lucide-react'
import type { CmsContentItem } from '../content.ts'

interface ContentType {
  value: CmsContentItem['content_type']
  label: string
  icon: LucideIcon
}

/**
 * The tuple type promises at least one entry, so `CONTENT_TYPES[0]` can serve as the fallback for
 * an unlisted type without a check for undefined.
 */
export const CONTENT_TYPES: readonly [ContentType, ...ContentType[]] = [
  { value: 'text', label: 'Текст', icon: Type },
  { value: 'html', label: 'HTML', icon: Code },
  { value: 'image', label: 'Изображение', icon: ImageIcon },
  { value: 'json', label: 'JSON', icon: Braces },
]
