import { ConfigurationPage } from '@/configuration/page/ConfigurationPage'
import { NotAvailablePage } from '@/runtime/page/NotAvailablePage'

/** Joins the configuration with the quick setup, which belongs to the wizards. */
export function ConfigurationScreen() {
  return <ConfigurationPage QuickSetupHub={NotAvailablePage} />
}
