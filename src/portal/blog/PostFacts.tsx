/*
 * Draws the author line and the row of small figures that the blog's cards and dialog share.
 * `PostAuthor` falls back on the first letter of the name when the avatar can't be shown.
 * `PostFacts` shows views in every case, and its flags decide on the rest.
 */
import { Avatar } from '@mantine/core'
import { Clock, Eye, Heart } from 'lucide-react'
import type { BlogPost } from '@/cms/blog/posts.ts'
import { firstLetter } from '@/ui/text/first-letter.ts'
import { formatDate, formatNumber } from '@/ui/text/format.ts'
import { safeLink } from '@/ui/text/safe-link.ts'
import classes from './PostFacts.module.css'

/** Who wrote an article, and what he does. */
export const PostAuthor = ({ post }: { post: BlogPost }) => (
  <span className={classes.author}>
    <Avatar src={safeLink(post.author_avatar, location.href)} alt="">
      {firstLetter(post.author)}
    </Avatar>
    <span>
      <b>{post.author}</b>
      <span>{post.author_role}</span>
    </span>
  </span>
)

interface PostFactsProps {
  post: BlogPost
  /**
   * Drops the day alone; `isShort` drops the reading time with it.
   */
  hidesDate?: boolean
  /** Without its day and reading time. */
  isShort?: boolean
  /**
   * Off unless asked for, so a card that says nothing shows no likes.
   */
  hasLikes?: boolean
}

/**
 * A day or reading time that is missing leaves no gap. Views stand outside these conditions, so a
 * post with none still shows its zero.
 */
export const PostFacts = ({ post, hidesDate, isShort, hasLikes }: PostFactsProps) => (
  <span className={classes.facts}>
    {!hidesDate && !isShort && post.published_at && <span>{formatDate(post.published_at)}</span>}
    {!isShort && post.read_time && (
      <span>
        <Clock size={15} aria-hidden /> {post.read_time}
      </span>
    )}
    <span title="Просмотры">
      <Eye size={15} aria-label="Просмотры" /> {formatNumber(post.views)}
    </span>
    {hasLikes && (
      <span title="Нравится">
        <Heart size={15} aria-label="Нравится" /> {formatNumber(post.likes)}
      </span>
    )}
  </span>
)
