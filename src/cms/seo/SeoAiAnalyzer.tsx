/*
 * Collects a page's address, text, keywords and competitors, sends them for analysis and can store
 * the advice as the page's SEO record. The form is one object changed through `change`; the
 * address is derived from the chosen page until someone types another. Extracting fills the
 * content field from that address, analysing sends the form, and applying becomes possible once a
 * reply brings recommendations. `SeoAnalysis` draws the reply below the form.
 */
import { Autocomplete, Button, Group, Input, Textarea, TextInput } from '@mantine/core'
import { Sparkles } from 'lucide-react'
import { useId } from 'react'
import type { Json } from '@/core/backend/database.types.ts'
import { listSitePages } from '@/core/seo/pages.ts'
import { PLATFORM_ADDRESS } from '@/core/site/settings.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { useLasting } from '@/ui/dialogs/left.ts'
import { BusyButton } from '@/ui/feedback/BusyButton.tsx'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import type { SeoRecommendations } from './analysis.ts'
import { FIRST_KEYWORDS, SAMPLE_COMPETITORS } from './options.ts'
import { findPageAddress, readPageText } from './page-text.ts'
import { SeoAnalysis } from './SeoAnalysis.tsx'
import { replaceSEOData, SEO_RECORDS_KEY } from './use-cms-seo.ts'
import { useSeoAnalysis } from './use-seo-analysis.ts'

/**
 * The set drops repeated slugs, because Mantine's `Autocomplete` doesn't accept duplicate options.
 * It is built once, as the module loads.
 */
const SLUGS = [...new Set(listSitePages().map(({ slug }) => slug))]

/**
 * Maps the names used in the advice to the columns of a record: `title` goes to `meta_title`,
 * `schema` to `schema_markup`. Members that the advice lacks are passed as undefined. The robots
 * value is fixed, so applying advice also marks the page as open to indexing.
 */
const applySeoRecommendations = (pageSlug: string, url: string, advice: SeoRecommendations) =>
  replaceSEOData({
    page_slug: pageSlug,
    meta_title: advice.title,
    meta_description: advice.description,
    meta_keywords: advice.keywords,
    canonical_url: url,
    robots_meta: 'index, follow',
    schema_markup: advice.schema as Json | undefined,
  })

/** Judges a page and offers better words for it. */
export function SeoAiAnalyzer() {
  const [form, setForm] = useLasting('analysis', {
    pageSlug: 'home',
    /** Until another one is typed, the chosen page's own. */
    typedUrl: null as string | null,
    keywords: FIRST_KEYWORDS,
    competitors: SAMPLE_COMPETITORS,
    content: '',
  })
  // Merges into the newest state instead of the one this render saw. Extraction calls it after
  // waiting for the page, and what was typed into other fields meanwhile would otherwise be lost.
  const change = (next: Partial<typeof form>) => setForm((before) => ({ ...before, ...next }))
  const contentId = useId()
  // Takes `typedUrl` out, so that `texts` can be spread into the request, where the effective
  // `url` goes instead.
  const { typedUrl, ...texts } = form
  // The input keeps the spaces as typed; the address lookup, the request and the stored record get
  // the trimmed slug, which overrides the raw one in `texts`.
  const pageSlug = form.pageSlug.trim()
  // Null means that nobody has typed an address, and an empty string that someone has cleared it.
  // `??` keeps the two apart: a cleared field stays empty instead of jumping back to the page's
  // address. Choosing another page sets null again.
  const url = typedUrl ?? findPageAddress(pageSlug)

  const { reply, analyse, isAnalysing } = useSeoAnalysis({
    done: ['Анализ завершен', 'AI провел глубокий анализ SEO оптимизации'],
    failed: 'Ошибка анализа',
    refusal: 'Не удалось провести AI анализ',
  })
  const [apply, isApplying] = useWrite(applySeoRecommendations, {
    done: ['SEO данные обновлены', 'Рекомендации AI успешно применены'],
    failed: 'Ошибка применения',
    reloads: [SEO_RECORDS_KEY],
  })
  // If reading the page fails, `change` isn't reached and the content typed so far stays. There is
  // nothing to reload, since this fills the form and stores nothing.
  const [extract, isExtracting] = useWrite(async () => change({ content: await readPageText(url) }), {
    done: ['Контент извлечен', 'Текст страницы готов для анализа'],
    failed: 'Не удалось извлечь контент',
  })
  const advice = reply?.recommendations

  // Analysing needs just an address that isn't blank. Applying needs a slug as well, because the
  // record is stored under it.
  return (
    <>
      <Card title="AI SEO Генератор для Яндекса" caption="Автоматический анализ и оптимизация SEO">
        <FieldRow least="16rem">
          <Autocomplete
            size="md"
            label="Страница"
            placeholder="home"
            data={SLUGS}
            value={form.pageSlug}
            onChange={(pageSlug) => change({ pageSlug, typedUrl: null })}
          />
          <TextInput
            label="URL"
            placeholder={PLATFORM_ADDRESS}
            inputMode="url"
            value={url}
            onChange={({ currentTarget }) => change({ typedUrl: currentTarget.value })}
          />
        </FieldRow>
        <FieldRow least="16rem">
          <TextInput
            label="Ключевые слова"
            placeholder="покер клуб, турниры, рейтинг"
            value={form.keywords}
            onChange={({ currentTarget }) => change({ keywords: currentTarget.value })}
          />
          <TextInput
            label="Конкуренты"
            placeholder="poker-club.example, card-room.example"
            value={form.competitors}
            onChange={({ currentTarget }) => change({ competitors: currentTarget.value })}
          />
        </FieldRow>
        <div>
          <Group justify="space-between">
            <Input.Label htmlFor={contentId}>Контент страницы</Input.Label>
            <Button size="sm" variant="subtle" disabled={!url} loading={isExtracting} onClick={extract}>
              Извлечь с страницы
            </Button>
          </Group>
          <Textarea
            id={contentId}
            rows={4}
            placeholder="Введите или извлеките контент страницы..."
            value={form.content}
            onChange={({ currentTarget }) => change({ content: currentTarget.value })}
          />
        </div>
        <Group>
          <BusyButton
            icon={Sparkles}
            isMain
            label="Анализировать с AI"
            busyLabel="Анализирую..."
            isBusy={isAnalysing}
            isBlocked={!url.trim()}
            onClick={() => analyse({ ...texts, pageSlug, url })}
          />
          {advice && (
            <Button
              variant="default"
              disabled={!pageSlug || !url.trim()}
              loading={isApplying}
              onClick={() => apply(pageSlug, url, advice)}
            >
              Применить рекомендации
            </Button>
          )}
        </Group>
      </Card>
      {reply && <SeoAnalysis reply={reply} />}
    </>
  )
}
