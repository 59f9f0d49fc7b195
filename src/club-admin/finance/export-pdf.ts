/*
 * Fetches the two fonts, has the PDF built with them and hands it over as a file. The fonts are
 * imported as addresses and read when an export is asked for.
 */
import regular from '@expo-google-fonts/roboto-condensed/400Regular/RobotoCondensed_400Regular.ttf?url'
import bold from '@expo-google-fonts/roboto-condensed/700Bold/RobotoCondensed_700Bold.ttf?url'
import { backendNow } from '@/core/backend/backend-time.ts'
import { saveFile } from '@/ui/copying/save-file.ts'
import { buildPdf, type ReportFonts } from './pdf-report.ts'
import { type FinanceReport, fileNameOf } from './report.ts'

async function loadFont(address: string): Promise<Uint8Array> {
  const answer = await fetch(address)
  // `fetch` doesn't reject on an HTTP error, so without this check an error page would be embedded
  // as a font. Throwing here ends the export before a file is saved.
  if (!answer.ok) throw new Error(`The font ${address} could not be read: ${answer.status}`)
  return new Uint8Array(await answer.arrayBuffer())
}

async function loadFonts(): Promise<ReportFonts> {
  const [normal, heavy] = await Promise.all([loadFont(regular), loadFont(bold)])
  return { normal, bold: heavy }
}

/** The report to print or to send on. */
export async function exportFinancePdf(report: FinanceReport) {
  const now = new Date(backendNow())
  saveFile(fileNameOf(report, 'pdf', now), buildPdf(report, now, await loadFonts()), 'application/pdf')
}
