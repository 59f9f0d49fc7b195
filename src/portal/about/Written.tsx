/*
 * Turns a flat record of stored texts into up to three blocks: story, values and team. Numbered
 * keys are first gathered into lists, and a block appears only if its list has something in it.
 * Headings have built-in titles to fall back on; captions and badges have none.
 */
import { Avatar, SimpleGrid, Text } from '@mantine/core'
import { CircleCheck } from 'lucide-react'
import CatalogIcon from '@/ui/pictures/CatalogIcon.tsx'
import { StorageImage } from '@/ui/pictures/StorageImage.tsx'
import { Card } from '@/ui/surfaces/Card.tsx'
import { firstLetter } from '@/ui/text/first-letter.ts'
import { safeLink } from '@/ui/text/safe-link.ts'
import { TypedText } from '@/ui/text/TypedText.tsx'
import classes from './AboutPage.module.css'
import { Block } from './Block.tsx'

/**
 * Keys are free strings, so one that was never stored reads as undefined; that is why reads below
 * are tested or given a fallback.
 */
type Texts = Readonly<Record<string, string>>

/** `team_2_name` and the like: the things of one kind that have a name. */
const listOf = (texts: Texts, kind: string, named: string) =>
  [1, 2, 3, 4]
    .map((number) => ({ number, read: (part: string) => texts[`${kind}_${number}_${part}`] }))
    .filter(({ read }) => read(named))

/** The parts of the page that are there only once its editors have written them: story, values, team. */
export default function Written({ texts }: { texts: Texts }) {
  // Empty paragraphs drop out and the others keep their order, so a story may consist of the third
  // alone.
  const story = ['story_paragraph1', 'story_paragraph2', 'story_paragraph3'].filter((key) => texts[key])
  // Only numbers 1 to 4 are tried, and gaps are allowed: with `value_1_title` and `value_3_title`
  // filled there are two cards, which keep 1 and 3 as their keys. An entry with a description but
  // no title is left out; a `value_5_title` would not be read.
  const values = listOf(texts, 'value', 'title')
  const team = listOf(texts, 'team', 'name')
  // An empty stored title falls back to the built-in one because of `||`. Mind the plural: the
  // heading of the values is read from `values_title`, their cards from `value_1_title` and so on.
  const head = (kind: string, title: string) => ({
    title: texts[`${kind}_title`] || title,
    caption: texts[`${kind}_description`],
    badge: texts[`${kind}_badge`],
  })
  // A heading or picture alone doesn't open a block: `team_title` without any `team_1_name` to
  // `team_4_name` shows nothing.
  return (
    <>
      {story.length > 0 && (
        <Block {...head('story', 'Наша история')}>
          <StorageImage className={classes.picture} src={safeLink(texts.story_image, location.href)} alt="" />
          {story.map((key) => (
            <Text key={key}>
              <TypedText>{texts[key] ?? ''}</TypedText>
            </Text>
          ))}
        </Block>
      )}
      {values.length > 0 && (
        <Block {...head('values', 'Наши ценности')}>
          <SimpleGrid minColWidth="18rem">
            {values.map(({ number, read }) => (
              <Card
                key={number}
                title={read('title')}
                caption={read('desc')}
                actions={<CatalogIcon name={read('icon') ?? ''} other={CircleCheck} />}
              />
            ))}
          </SimpleGrid>
        </Block>
      )}
      {team.length > 0 && (
        <Block {...head('team', 'Команда')}>
          <SimpleGrid minColWidth="14rem">
            {team.map(({ number, read }) => (
              <Card
                key={number}
                title={read('name')}
                caption={[read('role'), read('experience')].filter(Boolean).join(' · ')}
                leading={
                  <Avatar src={safeLink(read('image'), location.href)} alt="" size={56}>
                    {firstLetter(read('name'))}
                  </Avatar>
                }
              >
                {read('achievements') && <Text c="dimmed">{read('achievements')}</Text>}
              </Card>
            ))}
          </SimpleGrid>
        </Block>
      )}
    </>
  )
}
