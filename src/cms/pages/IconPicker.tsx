/*
 * Lets an editor name an icon by typing or by picking it from ICON_CATALOG in a dialog. The parent
 * owns the chosen name: typing, clearing and picking all go through onChange, and the new value
 * comes back as a prop. The component itself keeps only the dialog's state, that is whether it is
 * open, the search words and the category. The preview and the pressed state in the grid are
 * worked out from value on each render.
 */
import { ActionIcon, Badge, Group, Stack, TextInput } from '@mantine/core'
import { Shapes, X } from 'lucide-react'
import { useState } from 'react'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { EmptyState } from '@/ui/feedback/States.tsx'
import { toast } from '@/ui/feedback/toast.ts'
import { Choices } from '@/ui/inputs/Choices.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { isFound } from '@/ui/lists/search.ts'
import { ICON_CATALOG } from '@/ui/pictures/icon-catalog.ts'
import classes from './IconPicker.module.css'

/**
 * The value is a plain string, so a name that isn't in the catalogue is passed on like any other.
 */
interface IconPickerProps {
  label: string
  placeholder?: string
  /** The name of a sign, or whatever was typed. */
  value: string
  /**
   * Called on each change of the text, with '' when the field is cleared, and with the catalogue
   * name when an icon is picked.
   */
  onChange: (name: string) => void
}

/**
 * Both the label of the first choice and the value that switches the category filter off, so no
 * category in the catalogue may bear this name.
 */
const ALL = 'Все'
/**
 * The Set drops repeats and keeps the order of first appearance: icons of categories A, B, A give
 * "Все", A, B.
 */
const CATEGORIES = [ALL, ...new Set(ICON_CATALOG.map(({ category }) => category))].map((value) => ({
  value,
  label: value,
}))

/** A sign, typed by its name or chosen from the catalogue. */
export function IconPicker({ label, placeholder = 'Выберите иконку', value, onChange }: IconPickerProps) {
  const [isOpen, setIsOpen] = useState(false)
  // Search and category live outside the dialog, so they are still set when it is opened again.
  const [sought, setSought] = useState('')
  const [category, setCategory] = useState(ALL)
  // Needs the exact name, so while one is half typed there is usually no match: the button shows
  // Shapes and the line with name and category is absent.
  const current = ICON_CATALOG.find(({ name }) => name === value)
  const Current = current?.icon ?? Shapes
  // An icon has to pass both filters. The search is given the category as well as the name.
  const found = ICON_CATALOG.filter(
    (icon) => (category === ALL || icon.category === category) && isFound(sought, icon.name, icon.category),
  )
  return (
    <div>
      <Group gap="xs" align="end" wrap="nowrap">
        <TextInput
          flex={1}
          label={label}
          placeholder={placeholder}
          maxLength={100}
          value={value}
          onChange={(event) => onChange(event.currentTarget.value)}
          rightSection={
            value && (
              <ActionIcon variant="subtle" color="gray" aria-label="Убрать" onClick={() => onChange('')}>
                <X size={18} />
              </ActionIcon>
            )
          }
        />
        <ActionIcon
          variant="default"
          size="input-md"
          aria-label={`${label}: выбрать`}
          onClick={() => setIsOpen(true)}
        >
          <Current size={20} />
        </ActionIcon>
      </Group>
      {current && (
        <p className={classes.chosen}>
          <Current size={18} aria-hidden /> {current.name}
          <Badge>{current.category}</Badge>
        </p>
      )}
      <Modal opened={isOpen} onClose={() => setIsOpen(false)} title="Выберите иконку" size="lg">
        <Stack>
          <SearchField
            label="Поиск иконок"
            placeholder="Поиск иконок..."
            value={sought}
            onChange={setSought}
          />
          <Choices label="Категория" options={CATEGORIES} value={category} onChange={setCategory} />
          <div className={classes.icons}>
            {found.map(({ name, icon: Icon, category }) => (
              <ActionIcon
                key={name}
                variant={name === value ? 'filled' : 'default'}
                color={name === value ? 'accent' : undefined}
                title={`${name} - ${category}`}
                aria-pressed={name === value}
                onClick={() => {
                  // The dialog stays open after a choice, so another icon can be tried at once;
                  // the toast tells that the choice was taken.
                  onChange(name)
                  toast.success('Иконка выбрана', `${name} (${category})`)
                }}
              >
                <Icon size={22} />
              </ActionIcon>
            ))}
          </div>
          {!found.length && (
            <EmptyState icon={Shapes} title="Иконки не найдены" text="Попробуйте изменить поисковый запрос" />
          )}
        </Stack>
      </Modal>
    </div>
  )
}
