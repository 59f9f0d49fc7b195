import { FileText, Mail, Palette, Share2 } from 'lucide-react'

/** What administrators keep here; other rows of the same table belong to the screens that write them. */
export const SETTING_CATEGORIES = [
  { value: 'general', label: 'Общие', icon: FileText },
  { value: 'contact', label: 'Контакты', icon: Mail },
  { value: 'social', label: 'Социальные сети', icon: Share2 },
  { value: 'branding', label: 'Брендинг', icon: Palette },
] as const

export type SettingCategory = (typeof SETTING_CATEGORIES)[number]['value']

export const SETTING_TYPES = [
  { value: 'text', label: 'Текст' },
  { value: 'number', label: 'Число' },
  { value: 'boolean', label: 'Логический' },
  { value: 'image', label: 'Изображение' },
] as const
