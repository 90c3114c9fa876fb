import { toast } from '@/platform/overlay'

/** That something has been done stands as long as a refusal, without its cross: nobody should do it again. */
export function tellDone(text: string | undefined): void {
  toast(text, { milliseconds: 1500, mask: true })
}
