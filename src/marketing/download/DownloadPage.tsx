/*
 * Offers the desktop installers and explains why and how to install them. A query fetches the
 * description of the newest release, readRelease checks it, and the version it yields is put into
 * each installer's file name. Until a release is known the buttons lead nowhere: they show loading
 * first, then stay disabled if nothing usable came. The benefits and steps below don't depend on
 * the query.
 */
import { Badge, Button, SimpleGrid, Text } from '@mantine/core'
import { useQuery } from '@tanstack/react-query'
import { BellRing, Download, RefreshCw, ShieldCheck, WifiOff } from 'lucide-react'
import { PublicPage } from '@/core/shell/PublicPage.tsx'
import { platformName } from '@/core/site/platform-name.ts'
import { DOWNLOAD_BASE_URL } from '@/core/site/settings.ts'
import { Card } from '@/ui/surfaces/Card.tsx'
import { SectionHeading } from '@/ui/surfaces/SectionHeading.tsx'
import classes from './DownloadPage.module.css'
import { DESKTOP_DOWNLOADS, readRelease } from './release.ts'

/**
 * The title doubles as the React key, so no two entries may share one.
 */
const DESKTOP_BENEFITS = [
  {
    icon: WifiOff,
    title: 'Полный оффлайн',
    description: 'Турнир идёт без интернета. Связь вернулась — всё, что записано, ушло на сервер.',
  },
  {
    icon: ShieldCheck,
    title: 'Надёжность',
    description: 'Браузер не закроет вкладку, когда кончится память: приложение работает само.',
  },
  {
    icon: BellRing,
    title: 'Фоновая работа',
    description: 'Таймер идёт и из системного трея, а на экране зала раскрывается во весь экран.',
  },
  {
    icon: RefreshCw,
    title: 'Авто-обновление',
    description: 'На Windows и macOS новые версии скачиваются сами.',
  },
]

/**
 * A function, so that platformName() is asked while the page is drawn and not once when the module
 * loads.
 */
const steps = () => [
  'Скачайте установщик для вашей ОС',
  'Запустите файл и следуйте инструкциям',
  `Войдите в свой аккаунт ${platformName()}`,
  'Готово! Турниры доступны оффлайн',
]

/**
 * Milliseconds, so ten seconds for each attempt; without it a silent server would keep the buttons
 * loading.
 */
const LONGEST_MS = 10_000

/**
 * Two kinds of failure: an answer with an error status gives null, which counts as a result and
 * isn't tried again, while a timeout, a broken connection or invalid JSON throws and uses up the
 * retry.
 */
async function fetchRelease() {
  const answer = await fetch(`${DOWNLOAD_BASE_URL}/latest.json`, { signal: AbortSignal.timeout(LONGEST_MS) })
  return answer.ok ? readRelease(await answer.json()) : null
}

/** The desktop application, for each system. */
export default function DownloadPage() {
  // Without a base URL there is nothing to ask, so the query stays off and release stays
  // undefined.
  const { data: release, isLoading } = useQuery({
    queryKey: ['desktop-release'],
    queryFn: fetchRelease,
    enabled: Boolean(DOWNLOAD_BASE_URL),
    retry: 1,
  })
  // A release without a date loses the separator too: undefined is filtered out before the join,
  // so 2.4.0-beta.1 reads "Версия 2.4.0-beta.1". The button becomes a link only once there is a
  // release, since its address needs the version.
  return (
    <PublicPage width="list">
      <header className={classes.hero}>
        <Badge>Десктоп-приложение</Badge>
        <h1>
          {platformName()} <span>Vovivudu</span>
        </h1>
        <p>
          Турниры на ноутбуке, без браузера и без оглядки на интернет: директор ни от кого не зависит весь
          вечер.
        </p>
        <p className={classes.version} role="status">
          {release
            ? [`Версия ${release.version}`, release.date?.toLocaleDateString('ru-RU')]
                .filter(Boolean)
                .join(' • ')
            : !isLoading && 'Скачать приложение сейчас нельзя. Загляните немного позже.'}
        </p>
      </header>
      <SimpleGrid minColWidth="14rem">
        {DESKTOP_DOWNLOADS.map(({ id, name, icon: Icon, ext, description, fileName }) => (
          <Card
            key={id}
            title={name}
            caption={description}
            leading={<Icon size={26} aria-hidden />}
            footer={
              <Button
                flex={1}
                leftSection={<Download size={18} aria-hidden />}
                loading={isLoading}
                disabled={!release}
                {...(release && {
                  component: 'a',
                  href: `${DOWNLOAD_BASE_URL}/${fileName(release.version)}`,
                  download: true,
                })}
              >
                Скачать .{ext}
              </Button>
            }
          />
        ))}
      </SimpleGrid>
      <SectionHeading title="Зачем десктоп-версия?" />
      <SimpleGrid minColWidth="11rem">
        {DESKTOP_BENEFITS.map(({ icon: Icon, title, description }) => (
          <Card key={title}>
            <Icon className={classes.icon} size={26} aria-hidden />
            <SectionHeading level={3} title={title} />
            <Text c="dimmed">{description}</Text>
          </Card>
        ))}
      </SimpleGrid>
      <Card title="Как установить" level={2}>
        <ol className={classes.steps}>
          {steps().map((step) => (
            <li key={step}>{step}</li>
          ))}
        </ol>
      </Card>
    </PublicPage>
  )
}
