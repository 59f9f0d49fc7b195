/*
 * Builds an example workbook in memory and hands it to saveFile as a blob. The sheet has one bold
 * header row, then three invented players.
 */
import writeExcelFile from 'write-excel-file/universal'
import { saveFile } from '@/ui/copying/save-file.ts'

const TYPE = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'

const COLUMNS = [
  ['Покерный ник', 16],
  ['Телефон', 16],
  ['Telegram', 16],
  ['Email', 22],
  ['Турниры', 10],
  ['Победы', 10],
  ['Топ-3', 8],
  ['Рейтинг', 10],
] as const

/**
 * Cells stand in the order of COLUMNS, so a new or moved column has to change here too. A null
 * leaves its cell empty.
 */
const SAMPLES = [
  ['SharkPlayer', '+79990000000', '@sharkplayer', 'shark@example.com', 25, 5, 10, 1450],
  ['PokerKing', null, null, null, 15, 3, 7, 1200],
  ['BluffMaster', null, '@bluff', null, 8, 1, 3, 100],
]

/** A workbook that shows how a roster has to look. */
export async function downloadPlayersImportTemplate() {
  // Widths and headers come from the same COLUMNS pairs, so they can't drift apart.
  const workbook = writeExcelFile(
    [
      {
        sheet: 'Игроки',
        columns: COLUMNS.map(([, width]) => ({ width })),
        data: [
          COLUMNS.map(([value]) => ({ value, fontWeight: 'bold' as const })),
          ...SAMPLES.map((cells) => cells.map((value) => (value === null ? null : { value }))),
        ],
      },
    ],
    {},
  )
  saveFile('шаблон_импорта_игроков.xlsx', await workbook.toBlob(), TYPE)
}
