import type { BlogPost } from '@/cms/blog/posts.ts'
import { StorageImage } from '@/ui/pictures/StorageImage.tsx'
import { safeLink } from '@/ui/text/safe-link.ts'
import classes from './PostPicture.module.css'

/** Its room is there before the picture is, and stays when the file is gone. */
export const PostPicture = ({ post }: { post: BlogPost }) => (
  <div className={classes.picture}>
    <StorageImage src={safeLink(post.image, location.href)} alt="" />
  </div>
)
