/**
 * Each message replaces the pending timer, which answers after `wait` milliseconds.
 */
let timer: ReturnType<typeof setTimeout>

addEventListener('message', ({ data: wait }: MessageEvent<number>) => {
  clearTimeout(timer)
  timer = setTimeout(() => postMessage(null), wait)
})
