/*
 * Produces a title, description, keywords and content advice for the front page from a short form,
 * and can save part of the result as the SEO record of "home". A run asks the analyzer first and
 * falls back to built-in rules when that fails, so it ends with a result either way. The result is
 * held in local state, shown for reading, and written when the administrator applies it.
 * Generating and applying are two separate writes that block each other.
 */
import { Badge, Button, Group, Stack, Text, Textarea, TextInput } from '@mantine/core'
import { ChartColumn, CircleCheck, FileText, Lightbulb, MapPin, Settings2, Sparkles } from 'lucide-react'
import { useState } from 'react'
import { createLogger } from '@/core/logger.ts'
import { useWrite } from '@/core/writing/use-write.ts'
import { useLasting } from '@/ui/dialogs/left.ts'
import { BusyButton } from '@/ui/feedback/BusyButton.tsx'
import { FieldRow } from '@/ui/inputs/FieldRow.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { CardGrid } from '@/ui/surfaces/CardGrid.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import { counted } from '@/ui/text/format.ts'
import { PointList } from './PointList.tsx'
import { replaceSEOData, SEO_RECORDS_KEY } from './use-cms-seo.ts'
import { askAnalyzer } from './use-seo-analysis.ts'
import {
  buildFallbackOptimization,
  composeOptimization,
  FIRST_YANDEX_FORM,
  ROOM,
  YANDEX_TIP_CARDS,
  type YandexForm,
  type YandexOptimizationResult,
} from './yandex.ts'

const log = createLogger('YandexSEO')

/**
 * The Russian noun in the forms for one, few and many: 1 символ, 2 символа, 5 символов. The order
 * matters to counted.
 */
const SIGNS = ['символ', 'символа', 'символов'] as const

/**
 * Keyed by the id of a tip card; a new kind of card in YANDEX_TIP_CARDS needs an entry here, or
 * there is no icon component to render.
 */
const TIP_ICONS = { region: MapPin, behaviour: ChartColumn, content: FileText, technical: Settings2 }

/** Null where no service has answered. */
async function askForOptimization(form: YandexForm): Promise<YandexOptimizationResult | null> {
  // The await inside the try matters: returning the bare promise would let a rejection escape the
  // catch. An error thrown while composing the result is caught as well and also leads to the
  // fallback.
  try {
    // The whole form goes into content as JSON, while its keywords and competitors are repeated in
    // the request's own fields.
    const reply = await askAnalyzer({
      pageSlug: 'yandex_optimization',
      url: location.origin,
      content: `Generate Yandex-optimized content for: ${JSON.stringify(form)}`,
      keywords: form.mainKeywords,
      competitors: form.competitors,
    })
    return composeOptimization(form, reply)
  } catch (error) {
    log.error('AI generation failed:', error)
    // Null tells the caller to use the built-in rules; the cause goes to the log and not to the
    // administrator.
    return null
  }
}

/**
 * Stores the title, description and keywords with an open robots rule. The H1, geo tags and
 * content suggestions aren't passed on; they are there to be read and used by hand.
 */
const applyToHome = ({ title, description, keywords }: YandexOptimizationResult) =>
  replaceSEOData({
    page_slug: 'home',
    meta_title: title,
    meta_description: description,
    meta_keywords: keywords,
    canonical_url: location.origin,
    robots_meta: 'index, follow',
  })

/** Words for the front page that suit the search most used here. */
export function YandexSeoOptimizer() {
  const [form, setForm] = useLasting('yandex', FIRST_YANDEX_FORM)
  // Undefined until the first run, which hides both the apply button and the result card.
  const [result, setResult] = useState<YandexOptimizationResult>()
  // There is no text for failure here, unlike in apply below: a request that fails becomes null
  // and then a fallback result, so it is reported as a standard optimisation.
  const [optimise, isOptimising] = useWrite(
    async (asked: YandexForm) => {
      // Works on the form handed over at the click, so the answer and the fallback describe the
      // same input even if the fields are edited meanwhile.
      const advised = await askForOptimization(asked)
      setResult(advised ?? buildFallbackOptimization(asked))
      // Tells the done message which path was taken: true for an analyzer's answer, false for the
      // built-in rules.
      return Boolean(advised)
    },
    {
      done: (isAdvised) =>
        isAdvised
          ? ['AI оптимизация завершена', 'Контент оптимизирован с помощью искусственного интеллекта']
          : ['Стандартная оптимизация', 'Контент оптимизирован базовыми алгоритмами'],
    },
  )
  // Names SEO_RECORDS_KEY for reloading, so the record list can pick up the new front page texts.
  const [apply, isApplying] = useWrite(applyToHome, {
    done: ['SEO оптимизация применена', 'Данные сохранены и будут использованы на сайте'],
    failed: 'Ошибка применения',
    reloads: [SEO_RECORDS_KEY],
  })
  // Gives an input its value and change handler by name, so field('region') reads and writes
  // form.region.
  const field = (name: keyof YandexForm) => ({
    value: form[name],
    // The value is taken out of the event before the state update, and the update builds on the
    // previous form, so changes to other fields aren't lost.
    onChange: ({ currentTarget: { value } }: { currentTarget: { value: string } }) =>
      setForm((before) => ({ ...before, [name]: value })),
  })

  // While a result is being saved no new one can be asked for, and while one is being generated
  // the old one can't be applied; what is saved is therefore the result on screen.
  return (
    <>
      <Card
        title="Яндекс SEO Оптимизатор"
        caption="Специализированная оптимизация для попадания в топ Яндекса"
      >
        <FieldRow least="16rem">
          <TextInput label="Регион" placeholder="Москва" {...field('region')} />
          <TextInput label="Тип бизнеса" placeholder="Покерный клуб" {...field('businessType')} />
        </FieldRow>
        <FieldRow least="16rem">
          <Textarea
            label="Основные ключевые слова"
            placeholder="покер клуб москва, турниры по покеру..."
            rows={2}
            {...field('mainKeywords')}
          />
          <Textarea
            label="Уникальные особенности"
            placeholder="рейтинговая система RPS, премиум сервис..."
            rows={2}
            {...field('uniqueFeatures')}
          />
        </FieldRow>
        <Group>
          <BusyButton
            icon={Sparkles}
            isMain
            label="Оптимизировать с AI"
            busyLabel="Оптимизирую с AI..."
            isBusy={isOptimising}
            isBlocked={isApplying}
            onClick={() => optimise(form)}
          />
          {result && (
            <Button
              variant="default"
              disabled={isOptimising}
              loading={isApplying}
              onClick={() => apply(result)}
            >
              Применить оптимизацию
            </Button>
          )}
        </Group>
      </Card>
      <CardGrid items={YANDEX_TIP_CARDS} minWidth="26rem">
        {({ id, title, line, colour, tips }) => {
          // Assigned to a capitalised name because JSX treats a lowercase tag as an HTML element.
          const Icon = TIP_ICONS[id]
          return (
            <Card
              title={title}
              caption={line}
              leading={<Icon size={20} color={`var(--mantine-color-${colour}-4)`} aria-hidden />}
            >
              <PointList icon={Lightbulb} colour="var(--text-quiet)" points={tips} />
            </Card>
          )
        }}
      </CardGrid>
      {result && <OptimisedContent result={result} />}
    </>
  )
}

/**
 * Shows the whole result, including the parts that applying leaves out. Title and description
 * carry their length and a verdict against ROOM; the other parts have no limit here.
 */
function OptimisedContent({ result }: { result: YandexOptimizationResult }) {
  const { title, description, h1, geo_tags, content_suggestions } = result
  return (
    <Card title="Оптимизированный контент">
      <Text component="div">
        <SectionHeading level={4} title={`Title (длина: ${counted(title.length, SIGNS)}):`}>
          <Fits isFine={title.length <= ROOM.title} otherwise="Слишком длинный" />
        </SectionHeading>
        {title}
      </Text>
      <Text component="div">
        <SectionHeading level={4} title={`Description (длина: ${counted(description.length, SIGNS)}):`}>
          <Fits isFine={description.length <= ROOM.description} otherwise="Слишком длинное" />
        </SectionHeading>
        {description}
      </Text>
      <Text component="div">
        <SectionHeading level={4} title="H1 заголовок:" />
        {h1}
      </Text>
      <Stack gap="xs">
        <SectionHeading level={4} title="Geo-теги для Яндекса:" />
        <Group gap="sm">
          {Object.entries(geo_tags).map(([name, value]) => (
            <Badge key={name} variant="default" tt="none">
              geo.{name}: {value}
            </Badge>
          ))}
        </Group>
      </Stack>
      <Stack gap="xs">
        <SectionHeading level={4} title="Рекомендации по контенту:" />
        <PointList icon={CircleCheck} colour="var(--live)" points={content_suggestions} />
      </Stack>
    </Card>
  )
}

/**
 * The caller supplies the wording for a text that is too long because the Russian adjective must
 * agree with its noun: "длинный" for the title, "длинное" for the description. Both callers
 * compare with <=, so a text exactly at its limit is still fine.
 */
const Fits = ({ isFine, otherwise }: { isFine: boolean; otherwise: string }) => (
  <Badge color={isFine ? 'gray' : 'danger'}>{isFine ? 'Оптимальная длина' : otherwise}</Badge>
)
