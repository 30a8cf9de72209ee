const UNITS = ['Bytes', 'KB', 'MB', 'GB', 'TB', 'PB', 'EB', 'ZB', 'YB']

export function formatFileSize(bytes: number) {
  if (bytes === 0) return '0 Bytes'
  const power = Math.floor(Math.log2(bytes) / 10)
  return `${Number((bytes / 1024 ** power).toFixed(2))} ${UNITS[power]}`
}
