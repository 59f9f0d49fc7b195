/*
 * Draws the sections of tabs as a side column that is either icons or icons with text. It keeps no
 * state: the parent owns both the open tab and the expansion, and a click is merely reported.
 * While collapsed, an item's title moves to a tooltip and to hidden text for screen readers.
 */
import { Tooltip, UnstyledButton, VisuallyHidden } from '@mantine/core'
import { StatusBadge } from '../structures/StatusBadge.tsx'
import type { Tournament } from './queries.ts'
import { type DirectorTab, VOVIVUDU_NAV_SECTIONS } from './tabs.ts'
import classes from './VovivuduSidebar.module.css'

interface VovivuduSidebarProps {
  activeTab: DirectorTab
  onTabChange: (tab: DirectorTab) => void
  /**
   * Shown with its status at the top, but only while the sidebar is expanded.
   */
  selectedTournament: Tournament | undefined
  isExpanded: boolean
}

/** Icons only until it is expanded; for wide screens. */
export function VovivuduSidebar({
  activeTab,
  onTabChange,
  selectedTournament,
  isExpanded,
}: VovivuduSidebarProps) {
  // A tab without its own title falls back to its short label. The data attributes become
  // undefined instead of false, so they are absent from the element when they do not apply.
  return (
    <aside className={classes.sidebar} data-expanded={isExpanded || undefined}>
      {isExpanded && selectedTournament && (
        <div className={classes.active}>
          <small>Активный турнир</small>
          <strong>{selectedTournament.name}</strong>
          <StatusBadge status={selectedTournament.status} />
        </div>
      )}
      {VOVIVUDU_NAV_SECTIONS.map(({ label, items }) => (
        <nav key={label} aria-label={label}>
          {isExpanded && <p className={classes.section}>{label}</p>}
          {items.map(({ id, label: short, title = short, icon: Icon }) => (
            <Tooltip key={id} label={title} position="right" disabled={isExpanded}>
              <UnstyledButton
                className={classes.item}
                data-active={id === activeTab || undefined}
                aria-current={id === activeTab ? 'page' : undefined}
                onClick={() => onTabChange(id)}
              >
                <Icon size={20} aria-hidden />
                {isExpanded ? title : <VisuallyHidden>{title}</VisuallyHidden>}
              </UnstyledButton>
            </Tooltip>
          ))}
        </nav>
      ))}
    </aside>
  )
}
