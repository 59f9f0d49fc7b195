/** Offers data as a download under the given name. It is kept until the page closes: iPhones ask before they save. */
export function saveFile(name: string, content: BlobPart, type: string) {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(new Blob([content], { type }))
  link.download = name
  link.click()
}
