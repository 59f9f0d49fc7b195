/*
 * Describes the inputs of two schema types and moves their texts in and out of a nested parameter
 * object. A path of one name points at a top-level member, a path of two at a member of an object
 * inside it. readParameter and writeParameter follow the same path, so what one writes the other
 * reads back. Writing returns a new object and leaves the given one as it was.
 */
import type { Markup, SchemaTypeId } from './schema-types.ts'

interface SchemaField {
  label: string
  /** The member it writes, or the member of a member. */
  path: readonly [string, string?]
  placeholder?: string
  isLong?: boolean
  type?: 'datetime-local'
}

/** What can be typed for a type; the others take what was typed elsewhere. */
export const SCHEMA_FIELDS: Partial<Record<SchemaTypeId, readonly SchemaField[]>> = {
  organization: [
    { label: 'Название организации', path: ['name'], placeholder: 'Покерный клуб «Полночь»' },
    { label: 'URL сайта', path: ['url'], placeholder: 'https://club.example.ru' },
    {
      label: 'Описание',
      path: ['description'],
      placeholder: 'Лучший покерный клуб в городе',
      isLong: true,
    },
    { label: 'URL логотипа', path: ['logo'], placeholder: 'https://club.example.ru/logo.png' },
    { label: 'Адрес', path: ['address', 'streetAddress'], placeholder: 'ул. Примерная, д. 1' },
    { label: 'Город', path: ['address', 'addressLocality'], placeholder: 'Москва' },
    { label: 'Телефон', path: ['contactPoint', 'telephone'], placeholder: '+7 (900) 000-00-00' },
  ],
  event: [
    { label: 'Название турнира', path: ['name'], placeholder: "Еженедельный турнир по Texas Hold'em" },
    { label: 'Бай-ин', path: ['offers', 'price'], placeholder: '5000' },
    {
      label: 'Описание турнира',
      path: ['description'],
      placeholder: 'Захватывающий турнир по покеру для всех уровней игры',
      isLong: true,
    },
    { label: 'Дата начала', path: ['startDate'], type: 'datetime-local' },
    { label: 'Дата окончания', path: ['endDate'], type: 'datetime-local' },
    { label: 'Место проведения', path: ['location', 'name'], placeholder: 'Покерный клуб «Полночь»' },
  ],
}

/**
 * A missing or null object counts as {}, so a read finds undefined in it and a write starts it
 * afresh.
 */
const membersOf = (parameters: Markup, name: string) => (parameters[name] ?? {}) as Markup

/**
 * Gives a string in every case, as an input needs: ['address', 'streetAddress'] on {} finds
 * undefined and yields '', and a price stored as the number 5000 yields '5000'.
 */
export const readParameter = (parameters: Markup, [name, member]: SchemaField['path']) =>
  String((member ? membersOf(parameters, name)[member] : parameters[name]) ?? '')

/** The other members of the same object stay. */
export const writeParameter = (parameters: Markup, [name, member]: SchemaField['path'], value: string) => ({
  ...parameters,
  [name]: member ? { ...membersOf(parameters, name), [member]: value } : value,
})
