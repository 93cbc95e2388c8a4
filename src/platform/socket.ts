export interface SocketEvents {
  onOpen?(): void
  onMessage?(text: string): void
  onClose?(): void
  onError?(): void
}

export interface Socket {
  send(text: string): void
  close(): void
  readonly open: boolean
}

export function openSocket(url: string, { onOpen, onMessage, onClose, onError }: SocketEvents = {}): Socket {
  const socket = new WebSocket(url)
  socket.addEventListener('open', () => onOpen?.())
  socket.addEventListener('message', (event) => onMessage?.(String(event.data)))
  socket.addEventListener('close', () => onClose?.())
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
