/*
 * Draws a small picture of the banner from the values being edited, with no state of its own.
 * Switches decide whether the greeting and the figures appear, and the layout is left to the style
 * sheet by an attribute. The figures are dashes, as no statistics are loaded here.
 */
import { Badge, Group } from '@mantine/core'
import { resolveImageUrl } from '@/core/files/images.ts'
import { Figures } from '@/ui/figures/Figures.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import classes from './HeroPreview.module.css'
import type { LookValues } from './use-look-form.ts'

/** The banner as it is being set. */
export function HeroPreview({ values }: { values: LookValues }) {
  // A plain truth test would fail, since the text 'false' is truthy. An empty text counts as on.
  const isOn = (key: keyof LookValues) => values[key] !== 'false'
  return (
    <Card title="Предпросмотр" picture={resolveImageUrl(values.desktop_hero_banner)}>
      <div className={classes.hero} data-layout={values.desktop_hero_layout}>
        {isOn('desktop_show_welcome') && (
          <div>
            <strong>{values.desktop_hero_title || 'Название клуба'}</strong>
            <p>{values.desktop_hero_subtitle || 'Подзаголовок'}</p>
          </div>
        )}
        <Group gap="sm">
          {values.desktop_cta_primary_label && (
            <Badge variant="filled" size="lg">
              {values.desktop_cta_primary_label}
            </Badge>
          )}
          {values.desktop_cta_secondary_label && (
            <Badge size="lg" variant="outline">
              {values.desktop_cta_secondary_label}
            </Badge>
          )}
        </Group>
        {isOn('desktop_show_stats') && (
          <Figures
            isPlain
            items={[
              ['Игроки', '—'],
              ['Турниры', '—'],
            ]}
          />
        )}
      </div>
    </Card>
  )
}
