import { staticFileUrl } from './settings'

/** The build lays these files beside the pages. Only the making of a PDF fetches them. */
export const PDF_FONT_URLS = {
  noto: staticFileUrl('fonts/NotoSans.ttf'),
  notoCjk: staticFileUrl('fonts/NotoSansCJK.ttf'),
  roboto: staticFileUrl('fonts/Roboto.ttf'),
}
