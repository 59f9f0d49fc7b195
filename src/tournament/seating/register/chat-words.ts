/** What people write around names when a list goes through a chat. */

const END = String.raw`(?!\p{L})`
const oneOf = (...words: string[]) => `(?:${words.join('|')})${END}`

/** «к 20:00», «в восемь», «после 21». */
const AT = String.raw`(?:(?:час\p{L}*\s+)?(?:к|в|с|до|после|около)\s+(?:\d{1,2}(?:[:.]\d\d)?(?![\d.])|семи|восьми|девяти|десяти|семь|восемь|девять|десять)|\d{1,2}:\d\d)${END}`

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
  String.raw`(?:за)?боле[юел]\p{L}*|отпал\p{L}*|мимо`,
  'уберите',
  'снимите',
)

const WAITS = oneOf(
  String.raw`резерв\p{L}*`,
  String.raw`запас(?:н\p{L}*)?`,
  'лист[а-я]* ожидания',
  'очеред[ьи]',
)

/** «Анна?», «Анна +-», and in a poll's answers «Возможно». */
const DOUBTS = String.raw`(?:возможно|наверное|под вопросом|думаю|не (?:знаю|точно|факт)|может(?:\s+быть)?)${END}|±|\+\s*\/?\s*-|\?+$`

const ADDS = oneOf(
  'тоже',
  'точно',
  'играю|участвую|плюсую',
  String.raw`(?:с|\+)\s*(?:друг|подруг|жен|муж|брат|сестр|сын|доч)\p{L}*`,
  String.raw`(?:не\s+)?(?:оплат|оплачен)\p{L}*`,
  String.raw`нал(?:ичн\p{L}*)?|безнал|карт(?:а|ой)|перевод(?:ом)?`,
  'долг|долж(?:ен|на)',
  String.raw`после\s+(?:работы|учёбы)`,
  '[Пп]ожалуйста|[Сс]пасибо|плиз',
  'сегодня|завтра',
)

/** «стол 2», «место 7» */
const SEAT = String.raw`(?:за\s+)?(?:стол(?:ом)?|место|бокс)\s*№?\s*\d+`
/** «34 года», «1990 г.р.» */
const AGE = String.raw`\d{1,2}\s*(?:лет|года?)${END}|(?:19|20)\d\d\s*г`

const BEFORE = String.raw`(?:(?:я|мы|точно|сегодня|вчера|завтра|возможно|наверное)\s+)?`
const SAID = String.raw`${BEFORE}(?:${STAYS}|${COMES}|${AT})|(?:в\s+)?${WAITS}|${DOUBTS}|${ADDS}|${SEAT}|${AGE}`

/** «1000 ₽», «500р» */
const MONEY = String.raw`\d[\d\s]*(?:₽|р(?:уб\p{L}*)?(?!\p{L}))`

/** Where behind a name something begins that is no part of it: « буду к 20:00», « (резерв)», « +1», « -500», «, 34». */
export const REMARK = new RegExp(
  String.raw`(?:[\s,:(/]|[.!]\s|\s\p{Pd})+(?:${SAID}|\+\s*\d+|\p{Pd}\s*\d{3}|${MONEY})|,\s*\d[\d\s]*$|\?+$`,
  'u',
)

const REMARK_ALONE = new RegExp(String.raw`^[\s,:(]*${BEFORE}(?:${STAYS}|${COMES}|${AT})`, 'iu')
/** Whether a line says this alone: it is about whoever stands before it. */
export const isRemark = (text: string) =>
  (REMARK_ALONE.test(text) || (isDoubt(text) && /^\p{Ll}/u.test(text))) &&
  !/\s\p{Lu}|(?:ут|ят)(?!\p{L})|:\s*$/u.test(text)

/** «Да, буду — 3 голоса», «Не приду (2)»: an answer of a poll, above those who gave it. */
export function findAnswer(text: string) {
  const [answer, count] = text.split(/[\s\p{Pd}:]*(\(\d+\)|\d+\s*(?:голос\p{L}*|%))/u)
  return answer && count && (isAboutList(answer) || isRemark(answer)) ? answer : undefined
}

/** What was written or copied along: no name has so many words or ends like a sentence, and chats tell who has brought whom. */
export function isProse(text: string) {
  const [name = ''] = text.replace(/:.*/s, '').split(REMARK)
  return (
    name.split(/\s+/).length > 6 ||
    /\S{60}/.test(name) ||
    /\s\p{L}{2,}\s\p{Ll}{3,}[.!]$|\s(?:добавил|создал|измени|присоедин|покинул|закрепил|вступил)/u.test(name)
  )
}

/** «минус Олег» */
export const WITHOUT = /^минус\s+(?=\p{L})/iu

/** In a poll's answers people stand below «Нет». */
const ABSENCE = new RegExp(String.raw`(?:^|\P{L})${STAYS}|^нет(?!\p{L})`, 'iu')
const RESERVE = new RegExp(String.raw`(?:^|\P{L})${WAITS}`, 'iu')
const DOUBT = new RegExp(String.raw`^\P{L}*(?:${DOUBTS})[^\p{L}]*$`, 'iu')
export const isAbsence = (text: string) => ABSENCE.test(text)
export const isReserve = (text: string) => RESERVE.test(text)
export const isDoubt = (text: string) => DOUBT.test(text)

/** What somebody writes who doesn't sign up by it. */
export const isTalk = (text: string) =>
  /\?\s*$|^[<[]|^сообщение удалено|^(?:всем\s+)?(?:привет|здравствуйте|добрый|доброе|спасибо|ок|окей|хорошо|отлично|супер|удачи)(?!\p{L})[^,.]{0,12}$/iu.test(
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
    'утр[оа]м?|утренний|день|дн[её]м|дневной|вечер(?:а|ом)?|вечерний|ночь|ночи|ночью|ночной|сегодня|вчера|завтра',
    'старт|начало|начинаем|сбор|час(?:а|ов)?|минут|буд(?:у|ем|ет)',
    // What.
    String.raw`список|списк\p{L}+|состав|основа|основной|запись|записались|записаны|записываемся|записаться|регистрация`,
    'игрок(?:и|ов)?|участник(?:и|ов)?|человек|чел|мест[ао]?|свободно|всего|итого|имя|фио|телефон|осталось|закрыта?|открыта?',
    String.raw`турнир\p{L}{0,2}|покер|холдем|игр[аеуы]|играем|играют|ид[её]т|идут|клуб\p{L}?|стол[аеуы]?|финал`,
    'вход|бай|ин|байин|ребай|аддон|гарантия|руб|рублей|р|лист|ожидани[ея]|очередь|резерв|запас(?:ные)?',
    'под|вопросом|возможно|наверное|придут|отказ(?:ы|ались)?|name|phone',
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
  String.raw`^\P{L}*(?:адрес|клуб|место|где|когда|вход|старт|начало|взнос|бай-?ин|стек|гарантия|опрос|запись)(?!\p{L})|^[📍📌🏠💰💵💳⏰🕐-🕧📅🗓🏆🔗]|^\P{L}*${MONEY}\s*$`,
  'iu',
)

/** «Пятница, вечер», «Турнир 15 января, старт в 19:00», «Всем спасибо!»: words of which none is a name. */
export function isAboutList(text: string) {
  if (FACT.test(text)) return true
  const rest = text.replace(DATE, ' ')
  const words = rest.match(/\p{L}+/gu)
  return words ? words.every((word) => ABOUT_LISTS.test(word)) : rest !== text && !/\d/.test(rest)
}
