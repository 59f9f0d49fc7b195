import { Button } from '@mantine/core'
import { Share2 } from 'lucide-react'
import type { BlogPost } from '@/cms/blog/posts.ts'
import { shareText } from '@/core/device/share-text.ts'
import { getOwnAddress } from '@/core/site/own-address.ts'
import { postAddress } from './page-head.ts'

/** Passes the article's own link on. */
export const SharePost = ({ post }: { post: BlogPost }) => (
  <Button
    variant="default"
    leftSection={<Share2 size={18} />}
    onClick={() =>
      shareText(getOwnAddress(postAddress(post)), { title: post.title, done: 'Ссылка скопирована' })
    }
  >
    Поделиться
  </Button>
)
