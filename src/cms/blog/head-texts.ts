import { portalName } from '@/core/site/platform-name.ts'

/** What the blog says above its articles until its editors word it. */
export const BLOG_TITLE = 'Покерная мудрость и аналитика'
export const BLOG_DESCRIPTION = `Экспертные статьи, анализ раздач, стратегии и инсайты от профессионалов ${portalName()} Poker`
