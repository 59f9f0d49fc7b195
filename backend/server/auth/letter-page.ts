/*
 * Builds the HTML page on which the reader of a letter agrees to what it asks, or in one case
 * refuses. The purpose picks a row of wording, the account is put into words by describeHolder,
 * and the site's name is looked up from the target. Nothing is changed here: the page is a form
 * without an action, so pressing a button posts to the very URL it was opened at, query included.
 * Styles are taken from the built application when it can be read, with the page's own rules after
 * them.
 */
import { randomUUID } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { domainToUnicode } from 'node:url'
import { learnSiteName } from '../../functions/shared/platform.ts'
import { quote } from '../../functions/shared/telegram/stand-in.ts'
import type { Outgoing } from '../http/exchange.ts'
import { builtFolder } from '../http/static-files.ts'
import { describeHolder } from './holder.ts'
import type { Proof, Proven } from './proofs.ts'

interface Occasion {
  title: string
  /**
   * Returns plain text, not markup: showLetter passes the whole sentence through quote, so
   * addresses and names are put in as they are.
   */
  text: (email: string, holder: string, newEmail: string | null) => string
  /**
   * The title and both button labels go into the page without quote, so they must stay fixed
   * strings.
   */
  action: string
  /** For whoever hasn't asked for it. */
  refusal?: string
}

/**
 * Record makes the compiler demand a row for each purpose, so the lookup in showLetter can't come
 * back empty.
 */
const occasions: Record<Proven, Occasion> = {
  signup: {
    title: 'Подтвердите почту',
    text: (email) => `Осталось подтвердить, что ${email} — ваш адрес.`,
    action: 'Подтвердить',
  },
  recovery: {
    title: 'Новый пароль',
    text: (email) => `Вы зададите новый пароль для ${email}.`,
    action: 'Продолжить',
  },
  email_change: {
    title: 'Подтвердите новую почту',
    // The reader may not own this account, so this is the one text that names its holder.
    text: (email, holder) =>
      `${email} откроет ${holder}. Его владелец сможет входить и дальше, так что чужой аккаунт не подтверждайте: просто закройте страницу.`,
    action: 'Подтвердить',
  },
  email_release: {
    title: 'Сменить почту аккаунта?',
    // Needs newEmail: null would be printed as a word. Pressing the refusal sends refused=yes, a
    // pair the other button doesn't send.
    text: (email, _, newEmail) =>
      `Вместо ${email} ваш аккаунт будет открывать ${newEmail}. Если об этом просили не вы, нажмите «Это не я»: почта останется прежней, все устройства выйдут, и вы зададите новый пароль.`,
    action: 'Сменить почту',
    refusal: 'Это не я',
  },
}

interface Letter extends Pick<Proof, 'account' | 'email' | 'newEmail'> {
  purpose: Proven
  /** The page that opens next, and whether it stands on another site. */
  target: URL
  /**
   * Makes the page name the next host, in readable letters: xn--e1afmkfd.xn--p1ai is shown as
   * пример.рф.
   */
  leavesSite: boolean
  /** Whether a password has to be typed, and what was wrong with the one that was. */
  password: 'known' | 'wanted' | 'too short'
}

/** Where the link of a letter leads: programs that look through mail open it as well, but they press nothing. */
export async function showLetter({
  purpose,
  account,
  email,
  newEmail,
  target,
  leavesSite,
  password,
}: Letter): Promise<Outgoing> {
  const { title, text, action, refusal } = occasions[purpose]
  const site = await learnSiteName(target.href)
  // Goes into the page unless the password is known. The name "password" is also used by the
  // checkbox's script and by a selector in style, so rename them together. The checkbox has no
  // name and isn't posted.
  const field = `
  <label>Пароль
    <input type="password" name="password" autocomplete="current-password" placeholder="Минимум 6 символов" minlength="6" required autofocus>
  </label>
  ${password === 'too short' ? '<p role="alert">Пароль должен содержать минимум 6 символов</p>' : ''}
  <label class="switch"><input type="checkbox" onchange="form.password.type = checked ? 'text' : 'password'"> Показать пароль</label>`
  // The link itself must not leak or linger, hence no referrer and no stored copy, and no other
  // page may frame the buttons. Each rendering gets a new press value, so posting one rendering
  // twice repeats it. The hidden username lets a password manager file the password under this
  // email.
  return {
    status: 200,
    headers: {
      'content-type': 'text/html; charset=utf-8',
      'cache-control': 'no-store',
      'referrer-policy': 'no-referrer',
      'x-frame-options': 'DENY',
    },
    body: `<!doctype html>
<html lang="ru" data-mantine-color-scheme="dark">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<meta name="robots" content="noindex">
<title>${title}</title>
${findStyles()}
<style>${style}</style>
<form method="post">
  <header>${mark}<strong>${quote(site)}</strong></header>
  <div>
    <h1>${title}</h1>
    <p>${quote(text(email, describeHolder(account), newEmail))}${password === 'known' ? '' : ' Введите пароль, с которым будете входить: письмо мог запросить и кто-то другой.'}</p>
    ${leavesSite ? `<p>Дальше откроется ${quote(domainToUnicode(target.hostname))}</p>` : ''}
  </div>
  <input name="press" value="${randomUUID()}" hidden>
  <input name="username" autocomplete="username" value="${quote(email)}" hidden>
  ${password === 'known' ? '' : field}
  <button>${action}</button>
  ${refusal ? `<button name="refused" value="yes" class="other">${refusal}</button>` : ''}
</form>
</html>`,
  }
}

/** Colours, measures and fonts are those of the application. */
function findStyles(): string {
  try {
    // Takes the first stylesheet link, which has to stand on one line because the dot doesn't
    // match a line break. The file is read anew for each page, so a rebuilt application is picked
    // up without a restart.
    return /<link rel="stylesheet".*?>/.exec(readFileSync(join(builtFolder, 'index.html'), 'utf8'))?.[0] ?? ''
  } catch {
    // Without a built application the page still opens, on the fallback values in style.
    return ''
  }
}

const mark = `<svg width="36" height="36" viewBox="0 0 24 24" aria-hidden="true">
  <rect width="24" height="24" rx="6.4" fill="var(--accent)"/>
  <path fill="var(--background)" d="M12 4.04C10.36 7.01 5.29 9.43 5.29 13.09c0 2.03 1.56 3.59 3.43 3.59 1.01 0 1.87-.39 2.5-1.09-.16 1.72-.78 3.04-1.87 4.06h5.3c-1.09-1.01-1.72-2.34-1.87-4.06.62.7 1.48 1.09 2.5 1.09 1.87 0 3.43-1.56 3.43-3.59 0-3.67-5.07-6.08-6.71-9.05Z"/>
</svg>`

/**
 * Stands after the application's stylesheet, so it wins between selectors of equal weight.
 * Negative margins take back part of the form's gap: with the fallbacks, the refusal sits 1.5 -
 * 0.75 = 0.75rem below the main button.
 */
const style = `
  body { margin: 0; background: var(--background, #141414); color: var(--text, #f2f2f2);
    font: var(--font-size-md, 1rem)/1.55 "Roboto Condensed", "Arial Narrow", system-ui, sans-serif }
  form { display: grid; align-content: center; gap: var(--spacing-xl, 1.5rem); box-sizing: border-box; min-height: 100dvh;
    max-width: 26rem; margin: 0 auto; padding: var(--spacing-xl, 1.5rem) var(--spacing-lg, 1rem) }
  header { display: flex; align-items: center; gap: var(--spacing-sm, .5rem); letter-spacing: .04em }
  h1 { margin: 0; font-size: var(--font-size-xl, 1.6rem); line-height: 1.25 }
  p { margin: 0; color: var(--text-quiet, #a6a6a6); overflow-wrap: anywhere }
  [role=alert] { color: var(--mantine-color-danger-3) }
  label { font-size: var(--font-size-sm, .9rem) }
  [role=alert], .switch { margin-top: calc(-1 * var(--spacing-lg, 1rem)) }
  .switch { display: flex; align-items: center; gap: var(--spacing-sm, .5rem); min-height: 44px }
  input[name=password] { display: block; box-sizing: border-box; width: 100%; height: 44px; margin-top: var(--spacing-xs, .25rem);
    padding: 0 var(--spacing-md, .75rem); border: 1px solid var(--line, #3a3a3a); border-radius: var(--radius-md, .6rem);
    background: var(--surface, #1e1e1e); color: inherit; font: inherit }
  input[type=checkbox] { width: 20px; height: 20px; margin: 0; accent-color: var(--accent, #ff6b35) }
  button { min-height: 50px; border: 0; border-radius: var(--radius-md, .6rem); background: var(--accent, #ff6b35);
    color: #141414; font: inherit; font-weight: 600; cursor: pointer }
  .other { margin-top: calc(-1 * var(--spacing-md, .75rem)); border: 1px solid var(--line, #3a3a3a); background: none; color: inherit }
  :focus-visible { outline: 2px solid var(--accent, #ff6b35); outline-offset: 2px }`
