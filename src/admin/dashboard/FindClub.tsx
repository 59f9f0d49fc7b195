/*
 * Finds clubs as an admin types and lists each as a link to its panel. The typed text is deferred
 * and trimmed, and the result is both the query's key and what `findClubs` sends to the backend.
 * That function may ask twice: with the text as it stands, then with a domain in it rewritten.
 */
import { Badge } from '@mantine/core'
import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { useDeferredValue, useState } from 'react'
import { ClubLogo } from '@/club/ClubLogo.tsx'
import { backendClient } from '@/core/backend/backend-client.ts'
import { toSentDomain, toTypedDomain } from '@/core/site/domain-name.ts'
import { unwrap } from '@/core/writing/write.ts'
import { QueryState } from '@/ui/feedback/QueryState.tsx'
import { EmptyState, WaitingRows } from '@/ui/feedback/States.tsx'
import { Row } from '@/ui/lists/Row.tsx'
import { RowList } from '@/ui/lists/RowList.tsx'
import { SearchField } from '@/ui/lists/SearchField.tsx'
import { FactLine } from '@/ui/text/FactLine.tsx'

async function findClubs(sought: string) {
  const find = (p_sought: string) => unwrap(backendClient.rpc('find_clubs', { p_sought }))
  // The text goes out unchanged first, so that a club whose name has a dot is found before the
  // name is treated as a domain.
  const found = await find(sought)
  // «клуб.рф» is stored as browsers send it. Names may have a dot, too.
  const sent = sought.replace(/[^\s/:?#]+\.[^\s/:?#]+/, toSentDomain)
  return found.length || sent === sought ? found : find(sent)
}

/** The way to the panel of a club of which only a name, an address or a link is known, such as from a complaint. */
export function FindClub() {
  const [typed, setTyped] = useState('')
  // Typing stays smooth while the list lags behind. Blanks alone leave an empty string, which both
  // turns the query off and hides the results.
  const sought = useDeferredValue(typed).trim()
  // Each text has its own cache entry. The clubs found before stay on screen until the next answer
  // is there.
  const query = useQuery({
    queryKey: ['clubs of the platform', sought],
    queryFn: () => findClubs(sought),
    enabled: Boolean(sought),
    placeholderData: keepPreviousData,
  })
  return (
    <>
      <SearchField
        label="Поиск клуба"
        placeholder="Клуб: название, адрес или ссылка…"
        value={typed}
        onChange={setTyped}
      />
      {sought && (
        <QueryState
          query={query}
          waiting={<WaitingRows count={1} />}
          empty={<EmptyState title="Клубы не найдены" />}
        >
          {(clubs) => (
            <RowList rows={clubs}>
              {({ id, name, logo_url, is_public, address, head }) => (
                <Row
                  key={id}
                  leading={<ClubLogo club={{ name, logo_url }} />}
                  title={name}
                  caption={<FactLine facts={[head, address ? toTypedDomain(address) : 'без адреса']} />}
                  figure={!is_public && <Badge color="gray">Скрыт</Badge>}
                  to={`/club-admin?club=${id}`}
                />
              )}
            </RowList>
          )}
        </QueryState>
      )}
    </>
  )
}
