import { computed, type MaybeRefOrGetter, onScopeDispose, shallowRef, toValue, watch } from 'vue'
import { tip } from '@/common/utils/tip'
import { usePage } from '@/platform/screen'
import { player, type Player } from '@/platform/sound'

/**
 * One sound of a page: a recording, a speech bubble. It is fetched when it is first played, and falls
 * silent when another one starts, or when the page is left or no longer shows it.
 *
 *     const { playing, toggle } = usePlayer(() => message.fileUrl)
 */
export function usePlayer(address: MaybeRefOrGetter<string>, broken = '音频无法播放') {
  const page = usePage()
  const sound = shallowRef<Player>()

  function start(): Player {
    const started = player(toValue(address))
    started.onEnd(started.stop)
    started.onFail(() => {
      close()
      tip.showNoneMessage(broken)
    })
    return started
  }

  function close() {
    sound.value?.close()
    sound.value = undefined
  }

  watch(() => toValue(address), close)
  page.onHide(() => sound.value?.pause())
  onScopeDispose(close)

  return {
    playing: computed(() => sound.value?.playing.value ?? false),
    /** Seconds, 0 until the sound is known. */
    length: computed(() => sound.value?.length.value ?? 0),
    position: computed(() => sound.value?.position.value ?? 0),
    toggle() {
      if (sound.value?.playing.value) return sound.value.pause()
      sound.value ??= start()
      sound.value.play()
    },
    /** Back to the start, silent. */
    stop: () => sound.value?.stop(),
    seek: (seconds: number) => sound.value?.seek(seconds),
  }
}
