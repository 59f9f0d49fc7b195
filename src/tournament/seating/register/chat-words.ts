/** What people write around names when a list goes through a chat. */

const END = String.raw`(?!\p{L})`
const oneOf = (...words: string[]) => `(?:${words.join('|')})${END}`

/** «к 20:00», «в восемь», «после 21». */
const AT = String.raw`(?:(?:к|в|с|до|после|около)\s+(?:\d{1,2}(?:[:.]\d\d)?(?![\d.])|семи|восьми|девяти|десяти|семь|восемь|девять|десять)|\d{1,2}:\d\d)${END}`

const COMES = oneOf(
  'буд(?:у|ем|ет)',
  '(?:при|подо)(?:ду|д[её]м|йду|йд[её]м|д[её]т|йд[её]т)',
  '(?:подъ|при)ед(?:у|ем|ет)',
  String.raw`оп[ао]зд\p{L}*`,
  String.raw`задерж\p{L}*`,
  String.raw`(?:чуть|немного)\s+п?о?позже`,
  'п?о?позже',
  String.raw`через\s+(?:час|пол|\d).*`,
  String.raw`(?:минут\s+)?на\s+(?:час|пол|\d).*`,
)

const STAYS = oneOf(
  String.raw`не\s+(?:буд|смо[гж]|при|подо|получ|успе|участв|игра|ид)\p{L}*`,
  'минус',
  'пас(?:ую)?',
  String.raw`пропу(?:ска|щ)\p{L}*`,
  'без меня',
  String.raw`отказ\p{L}*`,
  String.raw`отмен\p{L}*`,
  String.raw`вычерк\p{L}*`,
  'уберите',
  'снимите',
)

const WAITS = oneOf(
  String.raw`резерв\p{L}*`,
  String.raw`запас(?:н\p{L}*)?`,
  'лист[а-я]* ожидания',
  'очеред[ьи]',
)

const ADDS = oneOf(
  'тоже',
  'точно',
  'возможно',
  'наверное',
  'под вопросом',
  'играю|участвую|плюсую',
  String.raw`с\s+(?:друг|подруг|жен|муж|брат|сестр|сын|доч)\p{L}*`,
  String.raw`оплат\p{L}*|оплачен\p{L}*`,
  '[Пп]ожалуйста|[Сс]пасибо|плиз',
  'сегодня|завтра',
)

const SAID = String.raw`(?:(?:я|мы|точно|сегодня|завтра|возможно|наверное)\s+)?(?:${STAYS}|${COMES}|${AT})|(?:в\s+)?${WAITS}|${ADDS}`

/** «1000 ₽», «500р» */
const MONEY = String.raw`\d[\d\s]*(?:₽|р(?:уб\p{L}*)?(?!\p{L}))`

/** Where behind a name something begins that is no part of it: « буду к 20:00», « (резерв)», « +1». */
export const REMARK = new RegExp(
  String.raw`(?:[\s,:(]|[.!]\s|\s\p{Pd})+(?:${SAID}|\+\s*\d{1,2}(?!\d)|${MONEY})`,
  'u',
)

const REMARK_ALONE = new RegExp(String.raw`^[\s,:(]*(?:(?:я|мы)\s+)?(?:${STAYS}|${COMES}|${AT})`, 'iu')
/** Whether a line says this alone: it is about whoever stands before it. */
export const isRemark = (text: string) =>
  REMARK_ALONE.test(text) && !/\s\p{Lu}|(?:ут|ят)(?!\p{L})|:\s*$/u.test(text)

/** «минус Олег» */
export const WITHOUT = /^минус\s+(?=\p{L})/iu

/** In a poll's answers people stand below «Нет». */
const ABSENCE = new RegExp(String.raw`(?<!\p{L})${STAYS}|^нет(?!\p{L})`, 'iu')
const RESERVE = new RegExp(String.raw`(?<!\p{L})${WAITS}`, 'iu')
export const isAbsence = (text: string) => ABSENCE.test(text)
export const isReserve = (text: string) => RESERVE.test(text)

/** What somebody writes who doesn't sign up by it. */
export const isTalk = (text: string) =>
  /\?\s*$|^(?:всем\s+)?(?:привет|здравствуйте|добрый|доброе|спасибо|ок|окей|хорошо|отлично|супер|удачи)(?!\p{L})[^,.]{0,12}$/iu.test(
    text,
  )

/** «Здравствуйте! Запишите Анну» */
export const REQUEST = new RegExp(
  String.raw`^(?:${oneOf(
    'здравствуйте',
    'добрый (?:день|вечер)',
    'доброе утро',
    'всем привет|привет(?: всем)?',
    'запишите|запиши|добавьте|добавь',
    'пожалуйста',
    String.raw`(?:ещ[её]|и)(?=\s)`,
  )}[\s,.!:)\p{Pd}]*)+(?=.*\p{L})`,
  'iu',
)

const ABOUT_LISTS = new RegExp(
  `^(?:${[
    // When.
    String.raw`понедельник\p{L}{0,2}|вторник\p{L}{0,2}|сред[аеуы]|четверг\p{L}{0,2}|пятниц\p{L}{1,2}|пятничн\p{L}+`,
    'суббот[аеуы]|субботн(?:ий|яя|его)|воскресень[еюя]|воскресн(?:ый|ая|ого)|пн|вт|ср|чт|пт|сб|вс',
    'утр[оа]м?|утренний|день|дн[её]м|дневной|вечер(?:а|ом)?|вечерний|ночь|ночи|ночью|ночной|сегодня|завтра',
    'старт|начало|начинаем|сбор|час(?:а|ов)?|минут|буд(?:у|ем|ет)',
    // What.
    String.raw`список|списк\p{L}+|состав|основа|основной|запись|записались|записаны|записываемся|регистрация`,
    'игрок(?:и|ов)?|участник(?:и|ов)?|человек|чел|мест[ао]?|свободно|всего|итого|имя|фио|телефон|осталось|закрыта?|открыта?',
    String.raw`турнир\p{L}{0,2}|покер|холдем|игр[аеуы]|играем|играют|ид[её]т|идут|клуб\p{L}?|стол[аеуы]?|финал`,
    'вход|бай|ин|байин|ребай|аддон|гарантия|руб|рублей|р|лист|ожидани[ея]|очередь|резерв|запас(?:ные)?',
    'под|вопросом|придут|отказ(?:ы|ались)?',
    // What one says.
    'здравствуйте|привет|добрый|доброе|всем|всех|спасибо|пожалуйста|жд[её]м|вас|ок|окей|хорошо|отлично|супер|принято',
    'до|встречи|удачи|кто|можно|меня|нас|запишите|запиши|добавьте|тоже|плюс|минус|да|нет|есть|ещ[её]|я|мы|наш|наша',
    'на|в|во|и|к|с|со|по|от|у|для|о|не|за|а|но|связи|справки',
  ].join('|')})$`,
  'iu',
)
const DATE =
  /\d{1,2}\s+(?:янв|фев|мар|апр|ма[йя]|июн|июл|авг|сен|окт|ноя|дек)\p{L}*|\d{1,2}\.\d{1,2}(?:\.\d+)?|\d{1,2}:\d\d/giu

/** «Адрес: Ленина, 5», «📍 Клуб», «1000 ₽» */
const FACT = new RegExp(
  String.raw`^\P{L}*(?:адрес|место|где|когда|вход|старт|начало|взнос|бай-?ин|стек|гарантия|опрос|запись)(?!\p{L})|^[📍📌🏠💰💵💳⏰🕐-🕧📅🗓🏆🔗]|^\P{L}*${MONEY}\s*$`,
  'iu',
)

/** «Пятница, вечер», «Турнир 15 января, старт в 19:00», «Всем спасибо!»: words of which none is a name. */
export function isAboutList(text: string) {
  if (FACT.test(text)) return true
  const rest = text.replace(DATE, ' ')
  const words = rest.match(/\p{L}+/gu)
  return words ? words.every((word) => ABOUT_LISTS.test(word)) : rest !== text && !/\d/.test(rest)
}
