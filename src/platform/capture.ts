const reasons: Record<string, string> = {
  NotAllowedError: '没有使用权限',
  NotFoundError: '没有找到可用的设备',
  NotReadableError: '设备正在被其他应用使用',
}

/** Opens camera or microphone; the system asks the user first where it has to. */
export async function capture(wanted: MediaStreamConstraints): Promise<MediaStream> {
  if (!navigator.mediaDevices) throw new Error('当前环境不支持，请使用 https 地址打开')
  return navigator.mediaDevices.getUserMedia(wanted)
}

export function release(stream: MediaStream | undefined): void {
  for (const track of stream?.getTracks() ?? []) track.stop()
}

/** Why `capture` failed, in words for the user. */
export function captureFailure(error: unknown): string {
  if (!(error instanceof Error)) return String(error)
  return reasons[error.name] ?? error.message
}
