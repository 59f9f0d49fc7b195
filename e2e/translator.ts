/** What a browser that translates pages does to each text that it may touch: its own takes that one's place, and follows no change. */
export function translateTexts() {
  const translate = (place: Node) => {
    const texts = document.createTreeWalker(place, NodeFilter.SHOW_TEXT)
    const found = place instanceof Text ? [place] : []
    while (texts.nextNode()) found.push(texts.currentNode as Text)
    for (const text of found) {
      const owner = text.parentElement?.closest('[translate], font, head, script, style')
      if (!text.data.trim() || (owner && owner.getAttribute('translate') !== 'yes')) continue
      const own = document.createElement('font')
      own.append(text.data)
      text.replaceWith(own)
    }
  }
  const watcher = new MutationObserver((changes) => {
    for (const { addedNodes, target } of changes) for (const node of [target, ...addedNodes]) translate(node)
  })
  watcher.observe(document, { childList: true, characterData: true, subtree: true })
}
