import { ref } from 'vue'
import { tip } from '@/common/utils/tip'
import { silently, usePagedList } from '@/components/paged-list/use-paged-list'
import { toast } from '@/platform/overlay'
import { askCommentTypes, type CommentType } from './comments'

/** The comments of one kind; `kind` says which, and `list.reload` brings them. */
export function useCommentTypes(first: 0 | 1 = 1) {
  const kind = ref(first)
  const list = usePagedList<CommentType>(() => askCommentTypes(kind.value), {
    size: Infinity,
    of: () => kind.value,
    empty: silently,
    refused: tip.error,
    failed: toast,
  })

  function show(wanted: 0 | 1) {
    kind.value = wanted
    return list.reload()
  }

  return { kind, list, show }
}
