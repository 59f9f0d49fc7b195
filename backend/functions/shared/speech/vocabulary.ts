/**
 * Beginnings of the words that carry a meaning, among them what recognition likes to make of them. With a dot it is the whole
 * word.
 */
const vocabulary = {
  // What kind of sentence it is.
  ask: `скольк каки како кака каку когда. кто. кого. кому. котор что. чего. чем. как. почему. зачем. где. куда. ли. разве. или. скоро.`,
  tell: 'скаж озвуч подскаж расскаж назови. сообщи',
  show: 'покаж показ откр вывед список',
  not: 'нельзя. отмен отстав',
  /** He speaks of what was, or what others say. */
  past: 'был. была. было. были. он. она. они. сказал. сказала. сказали. говорит. говорят. говорил. начался. началась.',
  /** How things are, unless a deed is named with it: «сейчас пятый уровень», but «давай уже пятый». */
  state: 'сейчас. уже. это. этот. идет. будет. будем. таймере. перерыве. паузой.',
  against: 'рано. без. никак',
  later: 'через. если. после. потом. затем. сначала. перед. позже. завтра вчера вечером.',
  // Deeds.
  start: 'запус запущ пуск. старт начн начат начин включ',
  go: 'поехал погнал играем.',
  urge: 'давай верни перейд переключ',
  stop: 'останов стоп. стой. стойте. выключ тормози притормоз',
  pause: 'пауз приостан позу.',
  resume: 'возобнов продолжа продолжи',
  off: 'сним скин снят убер убра убав отним минус. вычт сократ уменьш выключ',
  finish: 'заверш закончи закончу заканч окончи окончан конец. конца.',
  over: 'окончен закончен',
  next: 'следующ вперед повыс повыш подним подня новый. ап. вверх.',
  previous: 'предыдущ назад откат прошл верни верну пониз',
  add: 'добав прибав плюс. накин докин увелич продли',
  more: 'еще.',
  put: 'постав став установ выстав',
  make: 'сдела делаем. делай. объяв обьяв',
  move: 'пересад перемест посад',
  remove: 'исключ выбы выбе вылет удал выгон',
  // What they are done to.
  tournament: 'турнир игру. игра. игры. играть.',
  timer: 'таймер тайме время. времени. часы. отсчет',
  time: 'мин. минут сек. секунд час. часа. часов.',
  level: 'уров левел',
  blinds: 'блайн блайд бланд блинд слайд',
  break: 'перерыв перекур брейк',
  players: 'игрок участник люд. людей человек',
  tables: 'стол. стола. столе. столом. столы. столов. столам.',
  seating: 'рассад',
  balance: 'баланс перебаланс ребаланс сбаланс выровня',
  statistics: 'статист',
  payouts: 'выплат приз',
  chips: 'чип фиш стек стэк средн',
  leaders: 'лидер лидир чиплид больше.',
  sold: 'ребай ребаи ребая ребаю докуп аддон реентри перезаход',
  silence: 'тиш тихо.',
  last: 'последн крайн',
  hand: 'рук раздач сдач',
  final: 'финал',
  awards: 'награжд награди',
  entry: 'регистр войти. зайти.',
  left: 'остал остае',
  until: 'до.',
  /** What players are told, or recognition hears in noise; it only sounds like a command. */
  others: 'пересяд продолжен',
  /** Goes with any command, and changes none. */
  company: `
    идем. уходим. перейд переход переключ дай. дайте. давай хочу. надо. нуж можешь.
    прошу. попрос пожалуйст ну. так. вот. же. ка. и. а. э. ээ. эм. мм. ага. да. ой. окей. хорошо. ладно. слуша ассистент
    внимание. уважаем господа. друзья. ребята. игроки. всем. все. мне. нам. эту. в. во. на. с. со. к. ко. по.
    из. от. зал места. эй. короче. общем. значит. дамы. спасибо. приглаша победител еще. теперь. снова.
    опять. быстр срочно. пока. просто. наш номер.
    дальше. сразу. будь. будьте. добр. добра. добры. машина. роджер сара. джордж шарлотт
    бы. можно. вы. ты. погоди подожди алло. блин. садимся собираем сели. расселись. готовы. местах. кофе.`,
}

export type Meaning = keyof typeof vocabulary

const entries = Object.entries(vocabulary).map(
  ([meaning, beginnings]) => [meaning as Meaning, beginnings.trim().split(/\s+/)] as const,
)

/** A word that means nothing as it stands is taken for the one it differs from by a single letter. */
export function findMeanings(word: string): Meaning[] {
  const named = (fits: (beginning: string) => boolean) =>
    entries.filter(([, beginnings]) => beginnings.some(fits)).map(([meaning]) => meaning)
  const exact = named((beginning) => `${word}.`.startsWith(beginning))
  return exact.length ? exact : named((beginning) => beginning.length >= 6 && isNearly(word, beginning))
}

/** Whether the word begins with this but for one letter that is wrong, missing or too many. */
function isNearly(word: string, beginning: string): boolean {
  let at = 0
  while (at < beginning.length && word[at] === beginning[at]) at++
  return [
    [at + 1, at + 1],
    [at, at + 1],
    [at + 1, at],
  ].some(([inWord, inBeginning]) => word.slice(inWord).startsWith(beginning.slice(inBeginning)))
}
