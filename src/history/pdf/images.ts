import banner from './banner.png?inline'
import logo from './logo.png?inline'

/** 3508 by 227 pixels, with room for a white title at its left. */
export const PDF_BANNER = banner
/** White on nothing, 720 by 150 pixels. */
export const HISTORY_PDF_LOGO = logo
