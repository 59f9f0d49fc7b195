import { toast } from '@/ui/feedback/toast.ts'

/** Named after the tournament, so that a second click brings the open window back. */
export function openExternalTimer(id: string) {
  const features = 'width=1920,height=1080,fullscreen=yes'
  const opened = window.open(`/external-timer?tournamentId=${id}`, `tournament-timer-${id}`, features)
  if (!opened) toast.warning('Окно заблокировано', 'Разрешите браузеру открывать окна этого сайта')
}
