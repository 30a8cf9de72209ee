import { useWizardTable } from '../lists/useWizardTable'
import { useRefrigCopy } from './RefrigCopyProvider'

/** One page of a list of the unit that the wizard works on. */
export function useRefrigCopyTableContent(
  listIndex: string,
  tableName: string,
  tableAddress?: string,
  page?: string,
) {
  return useWizardTable(useRefrigCopy().unit, listIndex, tableName, tableAddress, page)
}
