import { ConfigurationPage } from '@/configuration/page/ConfigurationPage'
import { QuickSetup } from '@/wizards/hub/QuickSetup'

/** Joins the configuration with the quick setup, which belongs to the wizards. */
export function ConfigurationScreen() {
  return <ConfigurationPage QuickSetupHub={QuickSetup} />
}
