/*
 * Offers the finance report as an Excel or a PDF file. Both buttons share ExportButton, which runs
 * the write function it is given, shows that it is busy and reports a failure; the two differ in
 * label, icon and the module they load.
 */
import { Button } from '@mantine/core'
import { FileSpreadsheet, FileText, type LucideIcon } from 'lucide-react'
import { useState } from 'react'
import { createLogger } from '@/core/logger.ts'
import { toast } from '@/ui/feedback/toast.ts'
import type { FinanceReport } from './report.ts'

const log = createLogger('ClubFinanceDashboard')

/** The figures as files. What writes them is fetched when somebody asks. */
export const ExportButtons = ({ report, isReady }: { report: FinanceReport; isReady: boolean }) => (
  <>
    <ExportButton
      label="Excel"
      icon={FileSpreadsheet}
      isReady={isReady}
      write={async () => (await import('./export-xlsx.ts')).exportFinanceXlsx(report)}
    />
    <ExportButton
      label="PDF"
      icon={FileText}
      isReady={isReady}
      write={async () => (await import('./export-pdf.ts')).exportFinancePdf(report)}
    />
  </>
)

interface ExportButtonProps {
  label: string
  icon: LucideIcon
  isReady: boolean
  /**
   * Has to reject when no file could be made: that is how the button learns of a failure.
   */
  write: () => Promise<void>
}

function ExportButton({ label, icon: Icon, isReady, write }: ExportButtonProps) {
  const [isWriting, setIsWriting] = useState(false)
  const press = async () => {
    setIsWriting(true)
    try {
      // The module is imported inside write, so a failed download of its code lands in the same
      // catch as an error while writing.
      await write()
    } catch (error) {
      log.error(`${label} could not be written:`, error)
      toast.error('Не удалось создать файл', 'Проверьте подключение и попробуйте ещё раз')
    } finally {
      // Runs after success and failure alike, so the button can be pressed again.
      setIsWriting(false)
    }
  }
  return (
    <Button
      variant="default"
      leftSection={<Icon size={18} />}
      loading={isWriting}
      disabled={!isReady}
      onClick={press}
    >
      {label}
    </Button>
  )
}
