import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { Blocks } from './blocks/Blocks.tsx'
import type { ArrangementProps } from './blocks/block.ts'
import { offers } from './blocks/shared.tsx'
import { LiveTournamentBanner } from './LiveTournamentBanner.tsx'

/** The profile in two columns: what happens in the wide one, what he has in the narrow one. */
export const DesktopProfile = ({ head, notice, blocks, shown }: ArrangementProps) => (
  <PublicPage
    width="public"
    head={head}
    top={
      <>
        {notice}
        {shown.profile.playing && (
          <LiveTournamentBanner
            entry={shown.profile.playing}
            action="Открыть лобби"
            onOpen={shown.onOpenLobby}
          />
        )}
        {offers(shown)}
      </>
    }
    aside={<Blocks blocks={blocks.aside} shown={shown} />}
  >
    <Blocks blocks={blocks.main} shown={shown} />
  </PublicPage>
)
