import { systemChooser } from './foreground'
import { native } from './native'
import { toast } from './overlay'

/** The text of a bar code, QR code, Data Matrix or PDF417; nothing when the user closes the scanner. */
export async function scanCode(): Promise<string | undefined> {
  try {
    return native ? await scanOnPhone() : await (await import('./scanner-window')).scanInBrowser()
  } catch (error) {
    toast(error instanceof Error ? error.message : '无法扫码')
    return undefined
  }
}

async function scanOnPhone(): Promise<string | undefined> {
  const { CapacitorBarcodeScanner, CapacitorBarcodeScannerTypeHint: kinds } =
    await import('@capacitor/barcode-scanner')
  const scan = CapacitorBarcodeScanner.scanBarcode({ hint: kinds.ALL }).catch((error: Error) => {
    if (/cancel/i.test(error.message)) return undefined
    throw new Error('无法扫码，请检查摄像头权限', { cause: error })
  })
  return (await systemChooser(scan))?.ScanResult
}
