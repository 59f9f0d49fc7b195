import { Navigate, useLocation, useParams } from 'react-router'

/** The short address that a club's bot opens. Telegram's own part of it goes along. */
export default function ClubTelegramRedirect() {
  const { clubId = '' } = useParams()
  const { hash } = useLocation()
  const search = `?${new URLSearchParams({ club: clubId })}`
  return <Navigate to={{ pathname: '/telegram-club', search, hash }} replace />
}
