const CHINESE = 'chi'
/** With the punctuation and the full-width forms that go with these scripts. */
const CJK_LETTER =
  /[\p{sc=Han}\p{sc=Hiragana}\p{sc=Katakana}\p{sc=Bopomofo}\u3000-\u33ff\uff00-\uffef]/u
/** Roman and circled numbers, arrows and signs such as ≤. Of these the small file has only the minus. */
const RARE_SIGN = /[\u2160-\u217b\u2190-\u2211\u2213-\u27bf]/

/** The file has 10 MB, and the writer fetches every font that a document names, used or not. */
export function needsCjkFont(language: string | undefined, data: unknown): boolean {
  return language === CHINESE || holdsCjkText(data)
}

function holdsCjkText(value: unknown): boolean {
  if (typeof value === 'string') {
    return !value.startsWith('data:image/') && (CJK_LETTER.test(value) || RARE_SIGN.test(value))
  }
  if (typeof value !== 'object' || value === null || ArrayBuffer.isView(value)) return false
  return Object.values(value).some(holdsCjkText)
}
