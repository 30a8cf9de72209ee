/** Some browsers read the content only after the user has chosen where to put it. */
const ADDRESS_LIFETIME_MS = 60_000

/** Hands the content to the browser as a download. */
export function saveFile(content: Blob, fileName: string): void {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(content)
  link.download = fileName
  link.click()
  setTimeout(() => URL.revokeObjectURL(link.href), ADDRESS_LIFETIME_MS)
}
