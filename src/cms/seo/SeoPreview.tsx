/*
 * Draws mock search results and shared-link cards from the texts it is given, and can send the
 * same texts to the analyzer for advice. Nothing is loaded or saved here: the props are the whole
 * input, and each tab derives its title, description and address from them with fallbacks. The
 * analyzer's reply is kept by useSeoAnalysis and shown under the tabs once there is one.
 */
import { Badge, Group, Text } from '@mantine/core'
import { Sparkles } from 'lucide-react'
import { LinkPreview, SearchPreview } from '@/core/seo/previews.tsx'
import { PLATFORM_ADDRESS } from '@/core/site/settings.ts'
import { BusyButton } from '@/ui/feedback/BusyButton.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { PanelTabs } from '@/ui/surfaces/PanelTabs.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { SeoAdvice } from './SeoAdvice.tsx'
import { useSeoAnalysis } from './use-seo-analysis.ts'

/**
 * All six are plain strings, and an empty one means the field isn't filled in. When all are empty,
 * a hint tells the reader where the texts come from.
 */
interface SeoPreviewProps {
  metaTitle: string
  metaDescription: string
  canonicalUrl: string
  ogTitle: string
  ogDescription: string
  ogImage: string
}

/** How a page will look where people find it or pass it on. */
export function SeoPreview(props: SeoPreviewProps) {
  const { metaTitle, metaDescription, canonicalUrl, ogTitle, ogDescription, ogImage } = props
  // The three texts cover the outcomes of a request; the reply stays undefined or empty until one
  // succeeds, which keeps the advice card hidden.
  const { reply, analyse, isAnalysing } = useSeoAnalysis({
    done: ['AI анализ завершен', 'Получены рекомендации по улучшению SEO превью'],
    failed: 'Ошибка AI анализа',
    refusal: 'Не удалось провести анализ превью',
  })
  // Sends the fields as they were entered, without the fallbacks used for drawing, so the analyzer
  // can see which ones are empty. The slug names the kind of request rather than a page. A blank
  // canonical address is replaced by the origin of the open console in url, but stays blank inside
  // content.
  const askForAdvice = () =>
    analyse({
      pageSlug: 'preview_analysis',
      url: canonicalUrl || location.origin,
      content: JSON.stringify({ metaTitle, metaDescription, canonicalUrl, ogTitle, ogDescription, ogImage }),
      keywords: 'meta tags, open graph, seo preview',
      competitors: '',
    })

  const address = canonicalUrl || PLATFORM_ADDRESS
  // An address that isn't whole belongs to the site.
  const host = URL.canParse(address, PLATFORM_ADDRESS) ? new URL(address, PLATFORM_ADDRESS).hostname : address
  // Social cards prefer the Open Graph texts and fall back to the search ones. With an empty
  // ogTitle and the metaTitle "Турниры", both social tabs show "Турниры" and count its 7
  // characters.
  const sharedTitle = ogTitle || metaTitle
  const sharedDescription = ogDescription || metaDescription
  // Spread into both social cards. The message about a picture that can't be found is set just
  // when an address was given; with no address, missing is null.
  const picture = { picture: ogImage, missing: ogImage ? 'Изображение не найдено' : null }

  // Sample sentences stand in for empty texts in the cards, but the counters get the real values,
  // so an empty title shows its sample and still reads 0/60. A limit is inclusive: 60 characters
  // of 60 stay gray, and 61 turn the badge to the danger colour. Lengths are JavaScript string
  // lengths, so most emoji count as two or more.
  return (
    <>
      <SectionHeading
        title="Предпросмотр в поисковой выдаче"
        caption="Посмотрите, как ваша страница будет выглядеть в различных контекстах"
      >
        <BusyButton
          icon={Sparkles}
          label="Анализ превью с AI"
          busyLabel="Анализирую..."
          isBusy={isAnalysing}
          onClick={askForAdvice}
        />
      </SectionHeading>
      {!Object.values(props).some(Boolean) && (
        <Text c="dimmed">Здесь видно то, что введено в открытой форме на вкладке «Обзор».</Text>
      )}
      <PanelTabs
        label="Предпросмотр"
        tabs={[
          {
            id: 'google',
            label: 'Google',
            content: (
              <Card title="Результат в Google">
                <SearchPreview
                  isWhole
                  address={
                    <>
                      <SiteIcon /> {host} › страница
                    </>
                  }
                  title={metaTitle || 'Заголовок страницы (Title)'}
                  description={
                    metaDescription ||
                    'Описание страницы будет отображаться здесь. Рекомендуемая длина до 160 символов для лучшего отображения в поисковой выдаче.'
                  }
                />
                <Lengths
                  of={[
                    ['Title', metaTitle, 60],
                    ['Description', metaDescription, 160],
                  ]}
                />
              </Card>
            ),
          },
          {
            id: 'yandex',
            label: 'Yandex',
            content: (
              <Card title="Результат в Яндекс">
                <SearchPreview
                  isWhole
                  address={
                    <Text span inherit c="live.4">
                      {address}
                    </Text>
                  }
                  title={metaTitle || 'Заголовок страницы (Title)'}
                  description={
                    metaDescription ||
                    'Описание страницы будет отображаться здесь в результатах поиска Яндекс.'
                  }
                />
                <Lengths
                  of={[
                    ['Заголовок', metaTitle, 60],
                    ['Описание', metaDescription, 160],
                  ]}
                />
              </Card>
            ),
          },
          {
            id: 'facebook',
            label: 'Facebook',
            content: (
              <Card title="Предпросмотр в Facebook">
                <LinkPreview
                  isWhole
                  {...picture}
                  ratio={1.91}
                  address={host.toUpperCase()}
                  title={sharedTitle || 'Заголовок для социальных сетей'}
                  description={sharedDescription || 'Описание для социальных сетей'}
                />
                <Lengths
                  of={[
                    ['OG Title', sharedTitle, 65],
                    ['OG Description', sharedDescription, 200],
                  ]}
                />
              </Card>
            ),
          },
          {
            id: 'twitter',
            label: 'Twitter',
            content: (
              <Card title="Предпросмотр в Twitter">
                <LinkPreview
                  isWhole
                  {...picture}
                  ratio={2}
                  order={['title', 'description', 'address']}
                  address={host}
                  title={sharedTitle || 'Заголовок для Twitter'}
                  description={sharedDescription || 'Описание для Twitter карточки'}
                />
                <Lengths
                  of={[
                    ['Twitter Title', sharedTitle, 70],
                    ['Twitter Description', sharedDescription, 200],
                  ]}
                />
              </Card>
            ),
          },
        ]}
      />
      {reply && (
        <SeoAdvice
          reply={reply}
          title="AI Рекомендации по превью"
          analysisTitle="Анализ превью:"
          recommendationsTitle="Рекомендации по улучшению:"
        />
      )}
    </>
  )
}

/**
 * A plain disc where a search result would carry the site's icon. It is hidden from screen readers
 * because it says nothing, and takes its colour from the theme's line variable.
 */
const SiteIcon = () => (
  <svg width="16" height="16" aria-hidden style={{ verticalAlign: 'text-bottom' }}>
    <circle cx="8" cy="8" r="8" fill="var(--line)" />
  </svg>
)

/** Whether texts fit; those that don't are marked. */
const Lengths = ({ of }: { of: readonly (readonly [name: string, text: string, limit: number])[] }) => (
  <Group gap="sm">
    {of.map(([name, { length }, limit]) => (
      <Badge key={name} tt="none" color={length > limit ? 'danger' : 'gray'}>
        {name}: {length}/{limit}
      </Badge>
    ))}
  </Group>
)
