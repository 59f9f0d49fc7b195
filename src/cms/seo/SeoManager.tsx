/*
 * Renders the SEO console as a heading over a row of tabs and holds the state those tabs share.
 * The id of the open tab lives in the details of the surrounding panel tab, while record editing
 * and the last typed values live here. Typed values travel from the form in SeoOverview through
 * onTyped into shown, and from there into SeoPreview, so the preview can follow a form that sits
 * on another tab.
 */
import { Stack } from '@mantine/core'
import { Braces, ChartColumn, Eye, Globe, Search, Sparkles } from 'lucide-react'
import { useState } from 'react'
import { useRecordEditing } from '@/core/forms/record-editing.ts'
import type { OpenTab } from '@/core/panel/open-tab.ts'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { SchemaMarkupGenerator } from './SchemaMarkupGenerator.tsx'
import { SeoAiAnalyzer } from './SeoAiAnalyzer.tsx'
import { AddRecordButton, SeoOverview } from './SeoOverview.tsx'
import { SeoPreview } from './SeoPreview.tsx'
import { SeoTrackingSettings } from './SeoTrackingSettings.tsx'
import { EMPTY_SEO } from './use-cms-seo.ts'
import { YandexSeoOptimizer } from './YandexSeoOptimizer.tsx'

/** How the site's pages present themselves to search engines and messengers, and what helps to word it. */
export default function SeoManager({ openTab }: { openTab: Pick<OpenTab, 'details' | 'setDetails'> }) {
  // Held above the tabs because the button in the heading and the list in the overview tab act on
  // the same editing state.
  const editing = useRecordEditing()
  /** What stands in the open form. */
  const [shown, setShown] = useState(EMPTY_SEO)
  // Details without a part, as on a first visit, open the overview.
  const part = openTab.details.part ?? 'overview'
  const openPart = (part: string) => openTab.setDetails({ part })
  const add = (
    <AddRecordButton
      isQuiet={part !== 'overview'}
      onClick={() => {
        // The form for a new record is rendered by SeoOverview, so its tab is opened as well; a
        // click made on the Schema tab would otherwise begin a record out of sight.
        openPart('overview')
        editing.add()
      }}
    />
  )
  return (
    <Stack gap="lg">
      <SectionHeading
        level={1}
        title="SEO Управление"
        caption="Полнофункциональный инструмент для SEO оптимизации"
      >
        {add}
      </SectionHeading>
      <PanelTabs
        label="SEO"
        value={part}
        onChange={openPart}
        tabs={[
          {
            id: 'overview',
            label: 'Обзор',
            icon: ChartColumn,
            keepsInput: true,
            content: <SeoOverview editing={editing} add={add} onTyped={setShown} />,
          },
          {
            id: 'analyzer',
            label: 'Анализ',
            icon: Sparkles,
            keepsInput: true,
            content: <SeoAiAnalyzer />,
          },
          {
            id: 'schema',
            label: 'Schema',
            icon: Braces,
            keepsInput: true,
            content: <SchemaMarkupGenerator />,
          },
          { id: 'tracking', label: 'Трекинг', icon: Search, content: <SeoTrackingSettings /> },
          {
            id: 'preview',
            label: 'Превью',
            icon: Eye,
            content: (
              <SeoPreview
                metaTitle={shown.meta_title}
                metaDescription={shown.meta_description}
                canonicalUrl={shown.canonical_url}
                ogTitle={shown.og_title}
                ogDescription={shown.og_description}
                ogImage={shown.og_image}
              />
            ),
          },
          {
            id: 'settings',
            label: 'Яндекс',
            icon: Globe,
            keepsInput: true,
            content: <YandexSeoOptimizer />,
          },
        ]}
      />
    </Stack>
  )
}
