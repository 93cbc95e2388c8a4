/**
 * Wraps a browser WebSocket, so that callers pass optional handlers once and get back an object
 * that sends, closes and tells whether the connection is open.
 */
export interface SocketEvents {
  onOpen?(): void
  onMessage?(text: string): void
  /** Also called when the connection failed, and after `close()`. */
  onClose?(): void
  onError?(): void
}

export interface Socket {
  /** Does nothing while the socket is not open. */
  send(text: string): void
  close(): void
  readonly open: boolean
}

const openTimeoutMs = 60_000

export function openSocket(url: string, { onOpen, onMessage, onClose, onError }: SocketEvents = {}): Socket {
  const socket = new WebSocket(url)
  // Gives up on a connection that hasn't opened after 60 seconds, which reaches `onClose` through
  // the close event. Opening has to clear the timer, or it would end a working connection.
  const timer = setTimeout(() => socket.close(), openTimeoutMs)
  socket.addEventListener('open', () => {
    clearTimeout(timer)
    onOpen?.()
  })
  socket.addEventListener('message', (event) => onMessage?.(String(event.data)))
  socket.addEventListener('close', () => {
    clearTimeout(timer)
    onClose?.()
  })
  socket.addEventListener('error', () => onError?.())
  return {
    send(text) {
      if (socket.readyState === WebSocket.OPEN) socket.send(text)
    },
    close: () => socket.close(),
    get open() {
      return socket.readyState === WebSocket.OPEN
    },
  }
}
