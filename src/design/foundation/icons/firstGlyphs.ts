import * as mdi from '@mdi/js'

/** What fields, alerts and notices draw: the few outlines that come with the first load. */
export const firstGlyphs = {
  CheckGlyph: mdi.mdiCheckCircleOutline,
  ChevronDownGlyph: mdi.mdiChevronDown,
  CloseGlyph: mdi.mdiClose,
  ErrorBubbleFilledGlyph: mdi.mdiCloseCircle,
  ErrorGlyph: mdi.mdiAlertCircleOutline,
  EyeGlyph: mdi.mdiEyeOutline,
  EyeOffGlyph: mdi.mdiEyeOffOutline,
  InfoBubbleFilledGlyph: mdi.mdiInformation,
  InfoGlyph: mdi.mdiInformationOutline,
  RefreshGlyph: mdi.mdiRefresh,
  SuccessBubbleFilledGlyph: mdi.mdiCheckCircle,
  WarningGlyph: mdi.mdiAlertOutline,
  WarningFilledGlyph: mdi.mdiAlert,
}
